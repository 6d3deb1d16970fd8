import { getThemeTokens } from '@/frontend/appearance/applyTheme'
import { resolveBackgroundExportDataUrl } from '@/frontend/appearance/backgroundImages'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import type { BackgroundResolution } from '@/frontend/appearance/resolveBackground'
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { type ChartTheme, isDarkTheme, toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { type BackgroundStyle, getBackgroundStyle } from '@/shared/appearance/background'
import type {
  ExportBrandStamp,
  ExportSummaryTable,
  ExportThemeColors,
  InsightExportFormat,
  InsightExportRequest,
} from '@/shared/exports/insightExport'
import type { ShownVisual } from './shownVisual'

export const toExportThemeColors = (theme: ChartTheme): ExportThemeColors => ({
  background: theme.workspaceBg,
  surface: theme.workspaceSubtle,
  primaryAccent: theme.primaryAccent,
  primaryAccentFg: theme.primaryAccentFg,
  warmAccent: theme.warmAccent,
  textPrimary: theme.textPrimary,
  textSecondary: theme.textSecondary,
  border: theme.borderHairline,
})

/** The stamp of the active brand kit, if that kit stamps exports. */
export const resolveEffectiveBrandExportStamp = async ({
  ignoreStampExportsToggle = false,
} = {}): Promise<ExportBrandStamp | undefined> => {
  const { getEffectiveActiveProfile, ensureLogoDataUrl } = useBrandKitStore.getState()
  const profile = getEffectiveActiveProfile()
  if (!profile || !(profile.stampExports || ignoreStampExportsToggle)) return undefined
  const { name, footerNote, hideTessarelWatermark, primaryHex, accentHex } = profile
  const logoDataUrl = await ensureLogoDataUrl(profile.logoAssetId)
  return {
    name,
    ...(logoDataUrl && { logoDataUrl }),
    ...(footerNote && { footerNote }),
    hideTessarelWatermark,
    primaryHex,
    accentHex,
  }
}

/** Undefined without a background, or when its image can't be read. */
export const resolveExportPhoto = async (
  background: BackgroundResolution,
): Promise<(BackgroundStyle & { dataUrl: string }) | undefined> => {
  const dataUrl = await resolveBackgroundExportDataUrl(background)
  return dataUrl ? { ...getBackgroundStyle(background), dataUrl } : undefined
}

/** The place on a page that a visual is drawn for. */
export interface Paper {
  format: InsightExportFormat | 'html'
  theme: ChartTheme
  ground: string
  width: number
  height: number
  /** One of several visuals, with its title above it. */
  isTile: boolean
  /** For a diagram that is exported without a page around it. */
  title?: string
}

interface DrawnVisual {
  /** Absent where there is nothing to draw. */
  dataUrl?: string
  table?: ExportSummaryTable
  notes: string[]
}

export type DrawVisual = (visual: ShownVisual, paper: Paper) => Promise<DrawnVisual>

/** What the screen looks like while something is exported. */
export interface ExportScene {
  theme: ChartTheme
  background: BackgroundResolution
}

export const readPaletteTheme = (mode: ResolvedMode): ChartTheme => {
  const { paletteId, brandOverride } = useThemeStore.getState()
  return toChartTheme(getThemeTokens(paletteId, brandOverride)[mode], mode)
}

/** What is to be printed is light: nobody's printer has the ink for dark pages. */
export const lightForPaper = (format: InsightExportFormat, scene: ExportScene): ExportScene =>
  format === 'pdf' && isDarkTheme(scene.theme) ? { ...scene, theme: readPaletteTheme('light') } : scene

export const resolveExportLook = async ({
  theme,
  background,
}: ExportScene): Promise<Pick<InsightExportRequest, 'themeColors' | 'background' | 'brandStamp'>> => {
  const [photo, brandStamp] = await Promise.all([
    resolveExportPhoto(background),
    resolveEffectiveBrandExportStamp(),
  ])
  return {
    themeColors: toExportThemeColors(theme),
    background: photo && { ...photo, isDark: isDarkTheme(theme) },
    brandStamp,
  }
}
