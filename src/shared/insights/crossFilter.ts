import type { DateBucket } from './dateBucket'
import type { FilterValue } from './insightFilter'

/** What a click in one dashboard tile selects in the others. No values clears the tile's selection. */
export interface CrossFilter extends CrossFilterPredicate {
  sourceTileId: string
  /** Must hold as well, such as the ancestors of a clicked tree node. */
  extraPredicates?: CrossFilterPredicate[]
}

export interface CrossFilterPredicate {
  field: string
  dateBucket?: DateBucket
  values: FilterValue[]
}
