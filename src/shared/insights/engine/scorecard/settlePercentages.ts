import type { RowValues } from '@/shared/data/cellValue'
import { fitNumberScale, measureExtent } from '@/shared/insights/numbers/numberScale'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { aggregateColumn } from './metricSources'
import type { MetricReading } from './scorecardResult'

type Figures = Pick<
  MetricReading,
  'actual' | 'target' | 'prior' | 'bandMin' | 'bandMax' | 'format' | 'unitSuffix'
>

/**
 * Whether 0.5 is a half is settled once for all figures of a metric, by the cells of its column. Only a figure that
 * has none, such as a worksheet's cell, speaks for itself.
 */
export const settlePercentages = (
  { format, unitSuffix, ...figures }: Figures,
  rows: RowValues[] = [],
  field = '',
): ValueFormat | undefined => {
  if (format?.style !== 'percent' || format.isFraction !== undefined || unitSuffix === '%') return format
  const { actual, target, prior, bandMin = null, bandMax = null } = figures
  const cells = [aggregateColumn(rows, field, 'MIN'), aggregateColumn(rows, field, 'MAX')]
  const known = cells.some((cell) => cell !== null) ? cells : [actual, target, prior, bandMin, bandMax]
  return { ...format, isFraction: fitNumberScale(measureExtent(known), field).isFraction }
}
