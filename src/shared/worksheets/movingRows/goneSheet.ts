import { clamp } from '@/shared/clamp'
import type { CellRow, CellRows } from '@/shared/worksheets/cellRows'
import { WORKSHEET_HARD_ROW_CAP } from '@/shared/worksheets/limits'
import { blankSheet, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { formatCellRef, parseQualifiedCellRef } from '@/shared/worksheets/references'
import { isSameSheetName, sanitizeSheetName } from '@/shared/worksheets/sheetNames'
import { formulaCell, isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'

/**
 * Keeps rows that the source no longer gives, but that the user's notes or formulas need, until the source
 * has them again. Its headings refer to those on the source's sheet, and so tell where each column lies now.
 */
export class GoneSheet {
  readonly id: string
  readonly name: string
  /** The rows under the headings. */
  readonly rows: CellRows
  private readonly before: OpenSheet | undefined
  /** By the column on the source's sheet. */
  private readonly cols = new Map<number, number>()

  constructor(
    private readonly source: OpenSheet,
    { sheets }: OpenWorkbook,
  ) {
    this.id = `${source.id}-gone`
    this.before = sheets.find(({ id }) => id === this.id)
    const names = sheets.map(({ name }) => name)
    this.name = this.before?.name ?? sanitizeSheetName(`Gone from ${source.name}`, names)
    const [headings, ...rows] = this.before?.cells ?? []
    this.rows = rows
    headings?.forEach((cell, col) => {
      const heading = parseQualifiedCellRef(cell?.formula?.raw.slice(1) ?? '')
      if (heading && isSameSheetName(heading.sheetName ?? '', source.name)) this.cols.set(heading.col, col)
    })
  }

  get sourceCols(): Iterable<number> {
    return this.cols.keys()
  }

  /** A column that is new here gets a place. */
  colOf(sourceCol: number): number {
    const taken = [...this.cols.values()]
    const free = taken.includes(sourceCol) ? Math.max(...taken) + 1 : sourceCol
    const col = this.cols.get(sourceCol) ?? free
    this.cols.set(sourceCol, col)
    return col
  }

  sourceColOf(col: number): number | undefined {
    return [...this.cols].find(([, own]) => own === col)?.[0]
  }

  cellOf(row: CellRow | undefined, sourceCol: number): WorksheetCell | undefined {
    return row?.[this.cols.get(sourceCol) ?? -1]
  }

  /** Puts the source's new sheet into the workbook, and these rows behind it, if there are any. */
  replaceIn(workbook: OpenWorkbook, source: OpenSheet, rows: CellRows): OpenWorkbook {
    const sheet = rows.some((row) => row.some(isPopulated)) ? [this.sheetOf(rows)] : []
    const isShownGone = sheet.length === 0 && workbook.activeSheetId === this.id
    return {
      ...workbook,
      activeSheetId: isShownGone ? source.id : workbook.activeSheetId,
      sheets: workbook.sheets
        .filter(({ id }) => id !== this.id)
        .flatMap((other) => (other.id === source.id ? [source, ...sheet] : other)),
    }
  }

  private sheetOf(rows: CellRows): OpenSheet {
    const { name: sheetName, sourceBinding, colWidths } = this.source
    const headings = [...(this.before?.cells[0] ?? [])]
    for (const [sourceCol, col] of this.cols) {
      const heading = formatCellRef({ sheetName, row: sourceBinding?.startRow ?? 0, col: sourceCol })
      while (headings.length < col) headings.push(undefined)
      headings[col] ??= formulaCell(`=${heading}`, { bold: true })
    }
    const sheet = this.before ?? { ...blankSheet(this.id, this.name), frozenRows: 1, colWidths }
    const rowCount = clamp(rows.length + 20, sheet.rowCount, WORKSHEET_HARD_ROW_CAP)
    const colCount = Math.max(sheet.colCount, headings.length)
    return { ...sheet, rowCount, colCount, cells: [headings, ...rows] }
  }
}
