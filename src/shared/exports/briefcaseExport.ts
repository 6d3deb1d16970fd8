import type { BackgroundStyle, BackgroundTint } from '@/shared/appearance/background'
import type { Canceled, Failure } from '@/shared/outcome'
import type { BriefcaseDimension, BriefcaseTile } from './briefcaseTile'
import type { ExportBrandStamp } from './insightExport'

/** Everything that an offline HTML report shows. */
export interface BriefcaseExportRequest {
  title: string
  subtitle?: string
  /** What its reader has to know of all figures, such as a filter. */
  notes: string[]
  generatedAt: string
  defaultFilename: string
  defaultThemeMode: 'light' | 'dark'
  allowThemeToggle: boolean
  includeSlicers: boolean
  /** Colours by style variable, such as `--outer-shell`. */
  lightTokens: Record<string, string>
  darkTokens: Record<string, string>
  tiles: BriefcaseTile[]
  slicers?: BriefcaseSlicer[]
  brandStamp?: BriefcaseBrandStamp
  background?: BriefcaseBackground
}

/** A field by whose values the reader can filter. */
export interface BriefcaseSlicer extends BriefcaseDimension {
  label: string
  values: string[]
}

/** The brand's colours reach the report through its token maps. */
export type BriefcaseBrandStamp = Omit<ExportBrandStamp, 'primaryHex' | 'accentHex'>

export interface BriefcaseBackground extends Omit<BackgroundStyle, 'tint'> {
  dataUrl: string
  tint?: BackgroundTint | 'none'
}

export type BriefcaseExportResult = { ok: true; filePath: string; byteSize: number } | Canceled | Failure
