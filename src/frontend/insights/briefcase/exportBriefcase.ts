/*
 * Writes the shown visuals as one HTML report. Maps are first drawn to pictures here in the
 * window, then each visual becomes a payload, and the slicers are derived from the finished
 * payloads. Theme tokens, brand stamp and background are gathered last, and the workbench receives
 * everything in a single call whose reply goes back to the caller.
 */
import { getThemeTokens } from '@/frontend/appearance/applyTheme'
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import {
  type ExportScene,
  readPaletteTheme,
  resolveEffectiveBrandExportStamp,
  resolveExportPhoto,
} from '@/frontend/insights/exports/exportLook'
import { describeMissing, isMap } from '@/frontend/insights/exports/imageExport'
import type { ShownVisual } from '@/frontend/insights/exports/shownVisual'
import { describeDashboard } from '@/frontend/insights/exports/viewNotes'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { tokensToCssVariables } from '@/shared/appearance/themeTokens'
import type { BriefcaseExportResult } from '@/shared/exports/briefcaseExport'
import type { BriefcaseTileFrame } from '@/shared/exports/briefcaseTile'
import { toSafeFileBase } from '@/shared/exports/exportFileName'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { extractBriefcaseSlicers } from './slicers'
import type { BriefcaseTileInput } from './tileInput'
import { buildBriefcaseTilePayload } from './tilePayload'

/** What the user chose in the dialog. */
export interface BriefcaseExportOptions {
  title: string
  subtitle: string
  defaultThemeMode: 'light' | 'dark'
  allowThemeToggle: boolean
  includeSlicers: boolean
  includeBrandStamp: boolean
  includeBackground: boolean
}

/** As large as the report shows it beside the other tiles: in a picture made smaller nobody can read the legend. */
const measureMap = ({ colSpan }: BriefcaseTileFrame) => {
  // Six columns give 630 by 290. Eight would be 840 wide and are held at 785 by 361. At four
  // columns, 420 wide, the ratio would give a height of 193, so the minimum of 220 applies.
  const width = Math.min(785, 105 * colSpan)
  return { width, height: Math.max(220, Math.round(width * 0.46)) }
}

/** The report can't draw a map itself, so it gets two pictures: one for light and one for dark mode. */
const withMap = async (visual: ShownVisual): Promise<BriefcaseTileInput> => {
  // Other visuals pass through unchanged, so the drawing code isn't loaded for an export without
  // maps. A map whose rows weren't read gets no picture either.
  if (!isMap(visual.visualType) || visual.isUnread) return visual
  const { drawVisual } = await import('@/frontend/insights/exports/drawVisual')
  const draw = (mode: ResolvedMode) => {
    const theme = readPaletteTheme(mode)
    const size = measureMap(visual.frame)
    return drawVisual(visual, { format: 'html', theme, ground: theme.workspaceBg, ...size, isTile: true })
  }
  const [light, dark] = await Promise.all([draw('light'), draw('dark')])
  // Both pictures show the same visual, so the table and the notes are taken from the light one
  // alone. Adding the dark one's notes too would repeat them.
  const map = { light: light.dataUrl, dark: dark.dataUrl, table: light.table }
  return { ...visual, notes: [...visual.notes, ...light.notes], map }
}

const buildBriefcaseThemeTokens = () => {
  const { paletteId, brandOverride } = useThemeStore.getState()
  const { light, dark } = getThemeTokens(paletteId, brandOverride)
  return { lightTokens: tokensToCssVariables(light), darkTokens: tokensToCssVariables(dark) }
}

export const exportBriefcase = async (
  visuals: ShownVisual[],
  crossFilters: CrossFilter[],
  { includeBrandStamp, includeBackground, ...options }: BriefcaseExportOptions,
  { theme, background }: ExportScene,
): Promise<BriefcaseExportResult> => {
  // `Promise.all` keeps the order of the visuals, which is the order of the tiles in the report.
  // One map that fails to draw rejects the whole export before the workbench is called.
  const inputs = await Promise.all(visuals.map(withMap))
  // Without slicers the tiles of pivots and decomp trees carry no `dimensionColumn`, and
  // `extractBriefcaseSlicers` passes over tiles that lack one.
  const tiles = inputs.map((input) =>
    buildBriefcaseTilePayload(input, { theme, isFilterable: options.includeSlicers }),
  )
  const stamp = includeBrandStamp
    ? await resolveEffectiveBrandExportStamp({ ignoreStampExportsToggle: true })
    : undefined
  // A stamp whose name is blank is left out as if none had been chosen. The file name comes from
  // the title as it was typed.
  const reply = await workbench.insights.exportHtmlBriefcase({
    ...options,
    notes: describeDashboard(crossFilters),
    generatedAt: new Date().toISOString(),
    defaultFilename: `${toSafeFileBase(options.title)}.html`,
    ...buildBriefcaseThemeTokens(),
    tiles,
    slicers: extractBriefcaseSlicers(tiles, crossFilters),
    brandStamp: stamp?.name.trim() ? stamp : undefined,
    background: includeBackground ? await resolveExportPhoto(background) : undefined,
  })
  // The toast waits for a successful reply, because its text says that something was exported.
  const missing = describeMissing(visuals)
  if (reply.ok && missing) showToast(`Exported ${missing}`)
  return reply
}
