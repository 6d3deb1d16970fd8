import type { CellValue } from '@/shared/data/cellValue'
import { formatGridNumber } from './numbers/formatGridNumber'
import type { GridNumberOptions } from './numbers/gridNumberOptions'
import { isNumericSqlType } from './numbers/sqlTypes'
import { onOneLine, plainCellText } from './rows/cellText'
import { isStatusColumn, type StatusTone, statusTone } from './statusPills'
import type { GridFont } from './widths/measureText'

/** What a cell shows of its value. */
export type CellDisplay =
  | { kind: 'null' | 'number' | 'text'; text: string }
  | { kind: 'pill'; text: string; tone: StatusTone | 'neutral' }

/** The face of the text and the room at its sides. */
export const CELL_LOOKS: Record<CellDisplay['kind'], { font: GridFont; padding: number }> = {
  null: { font: 'mono', padding: 24 },
  number: { font: 'mono', padding: 24 },
  text: { font: 'body', padding: 24 },
  pill: { font: 'header', padding: 38 },
}

interface DisplayedColumn extends GridNumberOptions {
  name: string
  /** Status words are drawn as pills. */
  hasStatusPills?: boolean
}

/** More than the widest column can show. */
const MAX_CELL_PREVIEW_CHARS = 500

export const displayCell = (value: CellValue | undefined, column: DisplayedColumn): CellDisplay => {
  if (value === null || value === undefined) return { kind: 'null', text: 'NULL' }
  if (typeof value === 'boolean')
    return { kind: 'pill', text: String(value), tone: value ? 'mint' : 'neutral' }
  if (typeof value === 'number') return { kind: 'number', text: formatGridNumber(value, column.name, column) }
  const text = plainCellText(value)
  const tone = column.hasStatusPills && isStatusColumn(column.name) && statusTone(text)
  if (tone) return { kind: 'pill', text, tone }
  if (isNumericSqlType(column.dataType) && text.trim() !== '')
    return { kind: 'number', text: formatGridNumber(text, column.name, column) }
  const shown = onOneLine(text.slice(0, MAX_CELL_PREVIEW_CHARS))
  return { kind: 'text', text: text.length > MAX_CELL_PREVIEW_CHARS ? `${shown}…` : shown }
}
