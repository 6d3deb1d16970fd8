import type { DateBucket } from './dateBucket'
import type { Density } from './density'

export const VALID_SCALE_MODES = ['parent', 'root', 'level_max'] as const
export const VALID_COLOR_MODES = ['active_path', 'by_level', 'heat_intensity', 'semantic'] as const
export const VALID_SORT_ORDERS = ['desc', 'asc', 'alpha'] as const
export const VALID_CONNECTOR_STYLES = ['ribbon', 'line'] as const
export const VALID_SPLIT_MODES = ['manual', 'high', 'low'] as const

export type DecompScaleMode = (typeof VALID_SCALE_MODES)[number]
export type DecompColorMode = (typeof VALID_COLOR_MODES)[number]
export type DecompSortOrder = (typeof VALID_SORT_ORDERS)[number]
type DecompConnectorStyle = (typeof VALID_CONNECTOR_STYLES)[number]
/** `high` and `low` pick the dimension with the most extreme value anew each time. */
export type DecompSplitMode = (typeof VALID_SPLIT_MODES)[number]

/** Settings of the decomposition tree. */
export interface DecompConfig {
  /** The dimensions the user may split by. */
  explainByFields: DecompDimension[]
  /** The levels opened so far, first level first. */
  expandedDimensions: DecompLevelSetting[]
  /** The node chosen at each level, in level order. */
  activePath: DecompPathStep[]
  /** Positions in `expandedDimensions`. */
  lockedLevels?: number[]
  /** What a node's bar is measured against. */
  scaleMode: DecompScaleMode
  colorMode: DecompColorMode
  /** The rest is folded into one node; 0 shows all. */
  maxNodesPerLevel: number
  sortOrder: DecompSortOrder
  connectorStyle: DecompConnectorStyle
  density: Density
  showPercentOfParent: boolean
  showPercentOfTotal: boolean
  smartSplitPreference: Exclude<DecompSplitMode, 'manual'>
  /** The view follows a newly opened level. */
  autoPan: boolean
}

export interface DecompDimension {
  field: string
  dateBucket?: DateBucket
  alias?: string
}

export interface DecompLevelSetting {
  field: string
  dateBucket?: DateBucket
  splitMode: DecompSplitMode
  locked?: true
}

export interface DecompPathStep {
  levelIndex: number
  field: string
  dateBucket?: DateBucket
  /** The node's raw value. */
  value: string
}
