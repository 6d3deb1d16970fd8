import type { Writing } from '@/shared/columns/describeColumn'
import { fitNumberScale } from '@/shared/insights/numbers/numberScale'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { ClassifiedField } from './classifiedField'

/** Undefined where the numbers say enough. Money without a known currency bears no sign. */
const toFormat = (writing: Writing): ValueFormat | undefined => {
  if (writing.as === 'percent') return { style: 'percent', isFraction: writing.isFraction }
  if (writing.as === 'money' && writing.currency) return { style: 'currency', currencyCode: writing.currency }
  return undefined
}

/** A column's figure as the program itself proposes it: added up and written as suits the column. */
export const shelfMeasure = ({ name, meaning }: Pick<ClassifiedField, 'name' | 'meaning'>): ShelfItem => {
  const format = toFormat(meaning.writing)
  return { field: name, aggregation: meaning.adds, ...(format && { format }) }
}

/** Where the user chose percentages, the column's cells decide what they are: a total or an average can't tell. */
export const settlePercentage = (item: ShelfItem, fields: ClassifiedField[]): ShelfItem => {
  const { format } = item
  const { stats } = fields.find(({ name }) => name === item.field) ?? {}
  if (format?.style !== 'percent' || format.isFraction !== undefined || stats?.maxNumber === undefined)
    return item
  const { minNumber: min = 0, maxNumber: max } = stats
  return { ...item, format: { ...format, isFraction: fitNumberScale({ min, max }, item.field).isFraction } }
}
