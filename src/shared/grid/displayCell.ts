import type { Tone } from '@/frontend/ui/tone'
import type { CellValue } from '@/shared/data/cellValue'
import { formatGridNumber } from '@/shared/grid/numbers/formatGridNumber'
import type { GridNumberOptions } from '@/shared/grid/numbers/gridNumberOptions'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { onOneLine, plainCellText } from '@/shared/grid/rows/cellText'
import { isStatusColumn, statusTone } from '@/shared/grid/statusPills'

/** What a cell shows of its value. */
export type CellDisplay =
  | { kind: 'null' }
  | { kind: 'number'; text: string }
  | { kind: 'text'; text: string }
  | { kind: 'pill'; text: string; tone: Tone }

interface DisplayedColumn extends GridNumberOptions {
  name: string
  /** Status words are drawn as pills. */
  hasStatusPills?: boolean
}

/** More than the widest column can show. */
const MAX_CELL_PREVIEW_CHARS = 500

export const displayCell = (value: CellValue | undefined, column: DisplayedColumn): CellDisplay => {
  if (value === null || value === undefined) return { kind: 'null' }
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
