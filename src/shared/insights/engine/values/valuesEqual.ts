import { plainCellText } from '@/shared/grid/rows/cellText'
import { toFiniteNumber } from './toFiniteNumber'

/** Whether a cell is the value that a filter names: numbers by value, "true" and "1" are true, letters exact. */
export const valuesEqual = (cell: unknown, target: unknown): boolean => {
  if (cell === target) return true
  if (cell === undefined || cell === null || target === undefined || target === null) return false
  if (typeof cell === 'number' || typeof target === 'number') {
    const cellNumber = toFiniteNumber(cell)
    const targetNumber = toFiniteNumber(target)
    if (cellNumber !== null && targetNumber !== null) return cellNumber === targetNumber
  }
  const text = plainCellText(cell)
  if (typeof target !== 'boolean' || typeof cell === 'boolean') return text === plainCellText(target)
  return (target ? ['true', '1'] : ['false', '0']).includes(text.trim().toLowerCase())
}
