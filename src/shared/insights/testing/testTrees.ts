/*
 * Supplies a small sales table and the helpers that turn it into a decomposition tree. A test
 * passes levels through configOf and hands the result to treeOf, which sums up nothing itself but
 * leaves the work to buildDecompTree.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DecompConfig, DecompLevelSetting } from '@/shared/insights/decompConfig'
import { buildDecompTree } from '@/shared/insights/engine/decomp/buildDecompTree'
import type { ShelfItem } from '@/shared/insights/shelfItem'

/**
 * The amounts add up to 100, so sums read as percentages: West 75, East 20 and the null area 5.
 */
export const SALES: RowValues[] = [
  { Area: 'West', Line: 'Desks', Buyer: 'Home Office', Amount: 50 },
  { Area: 'West', Line: 'Desks', Buyer: 'Retail', Amount: 10 },
  { Area: 'West', Line: 'Lamps', Buyer: 'Retail', Amount: 15 },
  { Area: 'East', Line: 'Lamps', Buyer: 'Retail', Amount: 12 },
  { Area: 'East', Line: 'Desks', Buyer: 'Retail', Amount: 8 },
  { Area: null, Line: 'Lamps', Buyer: 'Home Office', Amount: 5 },
]

/** A level given by its field alone is a manual one. */
export const configOf = (
  levels: (string | DecompLevelSetting)[],
  more: Partial<DecompConfig> = {},
): DecompConfig =>
  normalizeDecompConfig({
    explainByFields: ['Area', 'Line', 'Buyer'].map((field) => ({ field })),
    expandedDimensions: levels.map((level) => (typeof level === 'string' ? { field: level } : level)),
    ...more,
  })

/**
 * The measure's parts override the default Amount item, for example its aggregation.
 */
export const treeOf = (config: DecompConfig, rows = SALES, measure: Partial<ShelfItem> = {}) =>
  buildDecompTree({ rows, config, encoding: { y: [{ field: 'Amount', ...measure }] } })
