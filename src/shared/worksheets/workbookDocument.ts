import type { SourceRangeBinding } from './sourceRangeBinding'
import type { WorksheetCell } from './worksheetCell'

export interface WorksheetSheet {
  id: string
  name: string
  rowCount: number
  colCount: number
  frozenRows: number
  frozenCols: number
  /** Pixels by column index; a column without an entry has the grid's default width. */
  colWidths: Record<number, number>
  /** Keyed by row and column, both from 0: "4:2" is C5. A missing key is an empty cell. */
  cells: Record<string, WorksheetCell>
  sourceBinding?: SourceRangeBinding
  totalsRowIndex?: number
}

export interface WorkbookDocument {
  id: string
  schemaVersion: 1
  /** Of a profile or a federation session. */
  connectionId: string
  name: string
  description?: string
  /** True until the workbook is first saved. */
  isDraft: boolean
  activeSheetId: string
  sheets: WorksheetSheet[]
  createdAt: string
  updatedAt: string
}
