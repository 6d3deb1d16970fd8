import type { InsightVisualType } from '@/shared/insights/visualType'
import type {
  BriefcaseCalendar,
  BriefcaseDecomp,
  BriefcaseGeoStatic,
  BriefcaseKpi,
  BriefcasePivot,
  BriefcaseScorecard,
} from './briefcaseBlocks'
import type { BriefcaseBrandStamp, BriefcaseExportRequest } from './briefcaseExport'
import type { BriefcaseChartTile, BriefcaseSelection, BriefcaseTileFrame } from './briefcaseTile'

/** What is absent when it is empty or off. */
type Optional = 'notes' | 'allowThemeToggle' | 'includeSlicers'

/** What is left of a briefcase request after cleaning, as written into the document. */
export interface BriefcasePayload
  extends Omit<BriefcaseExportRequest, Optional | 'defaultFilename' | 'tiles' | 'brandStamp'>,
    Partial<Pick<BriefcaseExportRequest, Optional>> {
  tiles: BriefcasePayloadTile[]
  brandStamp?: Omit<BriefcaseBrandStamp, 'hideTessarelWatermark'> & { hideTessarelWatermark?: true }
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
