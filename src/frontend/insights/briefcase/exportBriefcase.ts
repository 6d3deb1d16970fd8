import { getThemeTokens } from '@/frontend/appearance/applyTheme'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import {
  type ExportScene,
  resolveEffectiveBrandExportStamp,
  resolveExportPhoto,
} from '@/frontend/insights/exports/exportLook'
import { isMap } from '@/frontend/insights/exports/imageExport'
import { workbench } from '@/frontend/shell/workbench'
import { tokensToCssVariables } from '@/shared/appearance/themeTokens'
import type { BriefcaseBrandStamp, BriefcaseExportResult } from '@/shared/exports/briefcaseExport'
import { toSafeFileBase } from '@/shared/exports/exportFileName'
import type { ExportBrandStamp } from '@/shared/exports/insightExport'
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
  openAfterExport: boolean
}

/** A map goes out as it stands on the screen; every other visual is computed from its rows. */
export const withMapPicture = async (
  input: BriefcaseTileInput,
  handle: VisualExportHandle | null | undefined,
): Promise<BriefcaseTileInput> =>
  isMap(input.visualType)
    ? { ...input, geoSummaryTable: handle?.getSummaryTable?.(), geoDataUrl: await handle?.getDataURL?.() }
    : input

const buildBriefcaseThemeTokens = () => {
  const { paletteId, brandOverride } = useThemeStore.getState()
  const { light, dark } = getThemeTokens(paletteId, brandOverride)
  return { lightTokens: tokensToCssVariables(light), darkTokens: tokensToCssVariables(dark) }
}

const toBriefcaseBrandStamp = (stamp: ExportBrandStamp | undefined): BriefcaseBrandStamp | undefined => {
  if (!stamp?.name.trim()) return undefined
  const { name, logoDataUrl, footerNote, hideTessarelWatermark } = stamp
  return { name, logoDataUrl, footerNote, hideTessarelWatermark }
}

export const exportBriefcase = async (
  inputs: BriefcaseTileInput[],
  { includeBrandStamp, includeBackground, ...options }: BriefcaseExportOptions,
  { theme, background }: ExportScene,
): Promise<BriefcaseExportResult> => {
  const tiles = inputs.map((input) =>
    buildBriefcaseTilePayload(input, { theme, isFilterable: options.includeSlicers }),
  )
  return workbench.insights.exportHtmlBriefcase({
    ...options,
    generatedAt: new Date().toISOString(),
    defaultFilename: `${toSafeFileBase(options.title)}.html`,
    ...buildBriefcaseThemeTokens(),
    tiles,
    slicers: extractBriefcaseSlicers(tiles),
    brandStamp: includeBrandStamp
      ? toBriefcaseBrandStamp(await resolveEffectiveBrandExportStamp({ ignoreStampExportsToggle: true }))
      : undefined,
    background: includeBackground ? await resolveExportPhoto(background) : undefined,
  })
}
