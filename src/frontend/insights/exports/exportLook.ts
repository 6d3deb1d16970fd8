import { resolveBackgroundExportDataUrl } from '@/frontend/appearance/backgroundImages'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import type { BackgroundResolution } from '@/frontend/appearance/resolveBackground'
import { type ChartTheme, isDarkTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { type BackgroundStyle, getBackgroundStyle } from '@/shared/appearance/background'
import type {
  ExportBrandStamp,
  ExportThemeColors,
  InsightExportRequest,
} from '@/shared/exports/insightExport'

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

/** Of the active brand kit, if it stamps exports. */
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

/** Nothing without a background, or where its image can't be read. */
export const resolveExportPhoto = async (
  background: BackgroundResolution,
): Promise<(BackgroundStyle & { dataUrl: string }) | undefined> => {
  const dataUrl = await resolveBackgroundExportDataUrl(background)
  return dataUrl ? { ...getBackgroundStyle(background), dataUrl } : undefined
}

/** What the screen looks like while something is exported. */
export interface ExportScene {
  theme: ChartTheme
  background: BackgroundResolution
}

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
