import type { Writing } from '@/shared/columns/describeColumn'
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
