import type { RowValues } from '@/shared/data/cellValue'
import type { Aggregation } from '@/shared/insights/aggregation'
import type { DateBucket } from '@/shared/insights/dateBucket'
import type { DecompPathStep, DecompSplitMode } from '@/shared/insights/decompConfig'
import type { NumberScale } from '@/shared/insights/numbers/numberScale'
import type { ValueFormat } from '@/shared/insights/valueFormat'

export const DECOMP_ROOT_ID = '__root__'

export type SmartDirection = Exclude<DecompSplitMode, 'manual'>

/** One card: the root, a member of a level, or the members that a level folds away. */
export interface DecompNode {
  /** Holds the path above it, so it changes with every choice upstream. */
  id: string
  /** The root has -1. */
  levelIndex: number
  /** Its place in its level. */
  rank: number
  rawValue: string
  label: string
  value: number | null
  recordCount: number
  /** Only where members add up to their parent. */
  percentOfParent: number | null
  percentOfTotal: number | null
  /** Only where they don't. */
  vsParentDeltaPercent: number | null
  /** 0 to 1. */
  barFraction: number
  isNegative: boolean
  isActive: boolean
  isOtherBucket: boolean
  /** On the member that won a smart split. */
  smartDirection?: SmartDirection
}

export interface DecompDimensionOption {
  field: string
  dateBucket?: DateBucket
  label: string
}

/** One column. Its dimension is the one really used: a smart split picks its own. */
export interface DecompLevel extends DecompDimensionOption {
  /** Its place in the settings. A level that repeats a dimension is left out, so this may skip numbers. */
  levelIndex: number
  splitMode: DecompSplitMode
  locked: boolean
  parent: DecompNode
  nodes: DecompNode[]
  /** Absent in a level without members. */
  activeNode?: DecompNode
  totalDistinctCount: number
  isOtherExpanded: boolean
  hasMixedSigns: boolean
}

export interface DecompTreeResult {
  measureLabel: string
  measureFormat?: ValueFormat
  numberScale: NumberScale
  aggregation: Aggregation
  isNonAdditive: boolean
  root: DecompNode
  levels: DecompLevel[]
  /** The path as it is shown: where the settings name no member, or one that is gone, a level's default. */
  resolvedActivePath: DecompPathStep[]
  /** The rows at the end of that path. */
  leafRows: RowValues[]
  /** The explain-by fields that no level uses. */
  availableDimensions: DecompDimensionOption[]
  /** The dataset's further fields that could be split by. */
  moreDatasetDimensions: DecompDimensionOption[]
  canAddLevel: boolean
}

export const findLevel = ({ levels }: DecompTreeResult, levelIndex: number): DecompLevel | undefined =>
  levels.find((level) => level.levelIndex === levelIndex)
