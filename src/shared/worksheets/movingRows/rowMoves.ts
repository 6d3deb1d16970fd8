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
  /** The new places of the data rows, then those of the rows on the sheet of gone ones. */
  places: readonly (number | undefined)[]
}

/** Where the rows of a source go, and every cell that belongs to them. Rows count from the first data row. */
export class RowMoves {
  /** The places of rows that the source has again, by their places on the sheet of gone rows. */
  readonly returning: ReadonlyMap<number, number>
  /** The places on the sheet of gone rows whose rows stay there, and close up. */
  readonly stillGone: readonly number[]
  /** Places on the sheet of gone rows for newly gone ones. A row gets one when something needs it. */
  readonly newlyGone = new Map<number, number>()
  private readonly newPlaceOfGone: ReadonlyMap<number, number>

  constructor(private readonly rows: MatchedRows) {
    const goneRows = [...rows.gone.rows.keys()]
    const placeOf = (at: number) => rows.places[rows.count + at]
    this.returning = new Map(
      goneRows.flatMap((at): [number, number][] => {
        const place = placeOf(at)
        return place === undefined ? [] : [[at, place]]
      }),
    )
    this.stillGone = goneRows.filter((at) => !this.returning.has(at))
    this.newPlaceOfGone = new Map(this.stillGone.map((at, place) => [at, place]))
  }

  placeOf(at: number): number | undefined {
    return this.rows.places[at]
  }

  keepGone(at: number): number {
    const place = this.newlyGone.get(at) ?? this.stillGone.length + this.newlyGone.size
    this.newlyGone.set(at, place)
    return place
  }

  /** Ranges stay: they are over all rows that stand there, also while that is a single one. */
  moveOfRead({ sheetName, isRange, startRow, endRow, startCol }: ReadCells): CellMove | undefined {
    const isOverRows = startRow !== endRow || (isRange && this.rows.count === 1)
    return isOverRows ? undefined : this.moveOf(sheetName, startRow, startCol)
  }

  /** Nothing for a cell that belongs to none of the rows. */
  moveOf(sheetName: string, row: number, col: number): CellMove | undefined {
    const { sheet, gone, startRow, count, columns } = this.rows
    const to = (target: string, newRow: number, newCol: number) => ({
      sheetName: target,
      rowDelta: newRow - row,
      colDelta: newCol - col,
    })
    if (isSameSheetName(sheetName, sheet.name)) {
      const at = row - startRow
      if (at < 0 || at >= count || !columns.has(col)) return undefined
      const place = this.placeOf(at)
      return place === undefined
        ? to(gone.name, 1 + this.keepGone(at), gone.colOf(col))
        : to(sheet.name, startRow + place, col)
    }
    if (!isSameSheetName(sheetName, gone.name)) return undefined
    const place = this.returning.get(row - 1)
    if (place !== undefined) return to(sheet.name, startRow + place, gone.sourceColOf(col) ?? col)
    const newPlace = this.newPlaceOfGone.get(row - 1)
    return newPlace === undefined ? undefined : to(gone.name, 1 + newPlace, col)
  }
}
