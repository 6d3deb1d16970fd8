import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { InsightVisualType } from '@/shared/insights/visualType'

export interface ShowMeRecommendation {
  visualType: InsightVisualType
  label: string
  /** The fields can drive this visual. */
  compatible: boolean
  /** True on exactly one of the list. */
  recommended: boolean
  /** 0 to 99. */
  score: number
  reason: string
  requirementHint: string
}

/** How a newly opened dataset is shown first. */
export interface StarterInsight {
  visualType: InsightVisualType
  encoding: InsightEncoding
  /** Only for the two map visuals. */
  mapConfig?: MapConfig
  title: string
}
