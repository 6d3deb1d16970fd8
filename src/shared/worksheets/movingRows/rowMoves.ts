import type { CellMove, ReadCells } from '@/shared/worksheets/formula/rewrite'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import type { GoneSheet } from './goneSheet'

interface MatchedRows {
  sheet: OpenSheet
  gone: GoneSheet
  /** The first data row on the sheet, and how many there are. */
  startRow: number
  count: number
  /** The columns whose cells move with their row. */
  columns: ReadonlySet<number>
  /** Where the data rows are now, then where those on the sheet of gone rows are. */
  newRows: readonly (number | undefined)[]
}

/**
 * Where the rows of a source go, and every cell that belongs to them. Rows count from the first data row, on the
 * sheet of gone rows from below its headings.
 */
export class RowMoves {
  /** The new rows of those that the source has again, by their gone rows. */
  readonly returning: ReadonlyMap<number, number>
  /** The gone rows that stay there, and close up. */
  readonly stillGone: readonly number[]
  /** The gone rows of data rows that the source has lost. A row gets one when something needs it. */
  readonly newlyGone = new Map<number, number>()
  private readonly newGoneRows: ReadonlyMap<number, number>

  constructor(private readonly rows: MatchedRows) {
    const goneRows = [...rows.gone.rows.keys()]
    this.returning = new Map(
      goneRows.flatMap((goneRow): [number, number][] => {
        const newRow = rows.newRows[rows.count + goneRow]
        return newRow === undefined ? [] : [[goneRow, newRow]]
      }),
    )
    this.stillGone = goneRows.filter((goneRow) => !this.returning.has(goneRow))
    this.newGoneRows = new Map(this.stillGone.map((goneRow, at) => [goneRow, at]))
  }

  keepGone(at: number): number {
    const goneRow = this.newlyGone.get(at) ?? this.stillGone.length + this.newlyGone.size
    this.newlyGone.set(at, goneRow)
    return goneRow
  }

  /** Ranges stay: they are over all rows that stand there, also while that is a single one, or a running total's first. */
  moveOfRead({ sheetName, startRow, startCol, ...read }: ReadCells): CellMove | undefined {
    const isOverRows =
      startRow !== read.endRow || read.isStartFixed || (read.isRange && this.rows.count === 1)
    return isOverRows ? undefined : this.moveOf(sheetName, startRow, startCol)
  }

  /** Nothing for a cell that belongs to none of the rows. */
  moveOf(sheetName: string, row: number, col: number): CellMove | undefined {
    const { sheet, gone, startRow, count, columns, newRows } = this.rows
    const to = (target: string, toRow: number, toCol: number) => ({
      sheetName: target,
      rowDelta: toRow - row,
      colDelta: toCol - col,
    })
    if (isSameSheetName(sheetName, sheet.name)) {
      const at = row - startRow
      if (at < 0 || at >= count || !columns.has(col)) return undefined
      const newRow = newRows[at]
      return newRow === undefined
        ? to(gone.name, 1 + this.keepGone(at), gone.colOf(col))
        : to(sheet.name, startRow + newRow, col)
    }
    if (!isSameSheetName(sheetName, gone.name)) return undefined
    const newRow = this.returning.get(row - 1)
    if (newRow !== undefined) return to(sheet.name, startRow + newRow, gone.sourceColOf(col) ?? col)
    const newGoneRow = this.newGoneRows.get(row - 1)
    return newGoneRow === undefined ? undefined : to(gone.name, 1 + newGoneRow, col)
  }
}
