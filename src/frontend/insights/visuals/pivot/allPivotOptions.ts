/*
 * Switches every listed pivot option on, as a shared read-only default.
 */
import type { PivotOptions } from '@/shared/insights/insightEncoding'

export const ALL_PIVOT_OPTIONS: Readonly<PivotOptions> = {
  showSubtotals: true,
  showGrandTotal: true,
  showDataBars: true,
}
