import type { InsightVisualType } from '@/shared/insights/visualType'
import type {
  BriefcaseCalendar,
  BriefcaseDecomp,
  BriefcaseGeoStatic,
  BriefcaseKpi,
  BriefcasePivot,
  BriefcaseScorecard,
} from './briefcaseBlocks'
import type { BriefcaseBackground, BriefcaseBrandStamp, BriefcaseSlicer } from './briefcaseExport'
import type { BriefcaseChartTile, BriefcaseSelection, BriefcaseTileFrame } from './briefcaseTile'

/** What is left of a briefcase request after cleaning, as written into the document. */
export interface BriefcasePayload {
  title: string
  subtitle?: string
  notes?: string[]
  generatedAt: string
  defaultThemeMode: 'light' | 'dark'
  allowThemeToggle?: boolean
  includeSlicers?: boolean
  lightTokens: Record<string, string>
  darkTokens: Record<string, string>
  tiles: BriefcasePayloadTile[]
  slicers?: BriefcaseSlicer[]
  brandStamp?: Omit<BriefcaseBrandStamp, 'hideTessarelWatermark'> & { hideTessarelWatermark?: true }
  background?: BriefcaseBackground
}

/** Each block is cleaned by itself, so a tile may have lost the one that its visual needs. */
export interface BriefcasePayloadTile
  extends BriefcaseTileFrame,
    BriefcaseSelection,
    Pick<BriefcaseChartTile, 'chartOption' | 'chartWording' | 'crossFilterRows'> {
  visualType: InsightVisualType
  kpis?: BriefcaseKpi[]
  scorecard?: BriefcaseScorecard
  pivot?: BriefcasePivot
  decomp?: BriefcaseDecomp
  calendar?: BriefcaseCalendar
  geoStatic?: BriefcaseGeoStatic
}
