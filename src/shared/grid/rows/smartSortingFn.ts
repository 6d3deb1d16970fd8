import type { CellValue } from '@/shared/data/cellValue'
import { plainCellText } from './cellText'
import { compareReadings, readNumber } from './numericReading'
import { textCollator } from './textOrder'

/** The order of two cells: numbers by value, also where they are texts; empty cells last. */
export const smartSortingFn = (a: CellValue | undefined, b: CellValue | undefined): number => {
  if (a === null || a === undefined) return b === null || b === undefined ? 0 : 1
  if (b === null || b === undefined) return -1
  const textA = plainCellText(a)
  const textB = plainCellText(b)
  const readingA = readNumber(textA)
  const readingB = readNumber(textB)
  return readingA && readingB ? compareReadings(readingA, readingB) : textCollator.compare(textA, textB)
}
