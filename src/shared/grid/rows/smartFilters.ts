import { type Comparison, HOLDS } from '@/shared/comparison'
import type { CellValue } from '@/shared/data/cellValue'
import { plainCellText } from './cellText'
import { parseColumnFilter } from './columnFilter'
import { compareReadings, readNumber } from './numericReading'

export type CellTest = (value: CellValue | undefined) => boolean

const compareWith = (operator: Comparison, operand: string): CellTest => {
  const passes = HOLDS[operator]
  const number = readNumber(operand)
  const query = operand.toLowerCase()
  return (value) => {
    if (value === null || value === undefined) return false
    const text = plainCellText(value).trim()
    const reading = number && readNumber(typeof value === 'boolean' ? Number(value) : text)
    if (reading) return passes(compareReadings(reading, number))
    const lower = text.toLowerCase()
    return passes(lower < query ? -1 : Number(lower > query))
  }
}

/** Plain text, found in any letter case; an empty cell reads as "null". */
const search = (text: string): CellTest => {
  const query = text.toLowerCase()
  const isPartOfNull = 'null'.includes(query)
  const isPartOfNumber = /^[\d.e+-]+$/.test(query)
  const hasNoCase = /^[ -@]+$/.test(query)
  return (value) => {
    if (typeof value === 'string') return (hasNoCase ? value : value.toLowerCase()).includes(query)
    if (typeof value === 'number') return isPartOfNumber && String(value).includes(query)
    if (value === null || value === undefined) return isPartOfNull
    return plainCellText(value).toLowerCase().includes(query)
  }
}

/** The test of a column's filter text; nothing for one that lets every row pass. */
export const smartColumnFilterFn = (filterText: string): CellTest | undefined => {
  const rule = parseColumnFilter(filterText)
  switch (rule.kind) {
    case 'none':
      return undefined
    case 'empty':
      return (value) => value === null || value === undefined
    case 'filled':
      return (value) => value !== null && value !== undefined
    case 'comparison':
      return compareWith(rule.operator, rule.operand)
    case 'search':
      return search(rule.text)
  }
}

/** The test of the grid's own search, which knows no keywords and no operators. */
export const smartGlobalFilterFn = (filterText: string): CellTest | undefined =>
  filterText.trim() === '' ? undefined : search(filterText.trim())
