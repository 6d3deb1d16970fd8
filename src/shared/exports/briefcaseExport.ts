import type { BackgroundIntensity, BackgroundTint } from '@/shared/appearance/background'
import type { BriefcaseTile } from './briefcaseTile'

/** Everything that an offline HTML report shows. */
export interface BriefcaseExportRequest {
  title: string
  subtitle?: string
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
  openAfterExport: boolean
}

/** A field by whose values the reader can filter. */
export interface BriefcaseSlicer {
  field: string
  label: string
  values: string[]
}

export interface BriefcaseBrandStamp {
  name: string
  logoDataUrl?: string
  footerNote?: string
  hideTessarelWatermark: boolean
}

export interface BriefcaseBackground {
  dataUrl: string
  intensity: BackgroundIntensity
  blur: boolean
  /** Per cent; absent: fully opaque. */
  opacity?: number
  tint?: BackgroundTint | 'none'
}

export type BriefcaseExportResult =
  | { ok: true; filePath: string; byteSize: number }
  | { ok: false; canceled: true }
  | { ok: false; error: string }
