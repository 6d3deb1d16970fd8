import type { CellValue } from '@/shared/data/cellValue'
import { formatCellRawText } from './cellText'

/** The filter that finds a cell's own value; nothing for blank text, which no filter can name. */
export const filterTextForCell = (value: CellValue | undefined): string | undefined => {
  if (value === null || value === undefined) return 'is:null'
  const text = formatCellRawText(value)
  if (text.trim() === '') return undefined
  // Without the space it would ask for empty cells.
  return text.trim().toLowerCase() === 'null' ? `= ${text}` : `=${text}`
}
