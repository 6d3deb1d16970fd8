import type { CellFormat, NumberFormat } from '@/shared/worksheets/cellFormat'
import type { SeedRow } from './sqliteFile'

/**
 * A sample's workbook: a table of the database on one sheet, and a what-if model over it on another.
 *
 * Texts that begin with "=" are formulas. In them `{r}` is the cell's own row, `{first}` and `{last}` are the first
 * and last row of its sheet's table, `{total}` is the row below and `{above}` the table's cells in the cell's own column;
 * `{Heading}` is that whole column of the data sheet.
 */
export interface ModelWorkbook {
  id: string
  name: string
  description: string
  model: ModelSheet
  data: DataSheet
}

export interface SheetHead {
  id: string
  name: string
  /** In pixels, from column A. A column grows where its texts need more. */
  colWidths: number[]
}

interface FormulaColumn<Formula = string> {
  formula: Formula
  /** Absent for a verdict, which stands in the middle. */
  format?: CellFormat
  /** The cell below the column, in the column's format. */
  total?: string
}

interface SourceColumn {
  sqlType: 'INTEGER' | 'REAL' | 'TEXT'
  /** Absent for a column of the table. Otherwise what stands there for each of its rows, from other tables. */
  sql?: string
  /** Absent for text. */
  format?: CellFormat & { numberFormat: NumberFormat }
  total?: string
}

export interface DataSheet extends SheetHead {
  tableName: string
  /** Absent: made of the workbook's id and the sheet's. */
  bindingId?: string
  /** By name. The rows come in the order of the first, which also holds the label of the totals. */
  sourceColumns: Record<string, SourceColumn>
  /** By heading. */
  formulaColumns: Record<string, FormulaColumn>
}

export interface ModelSheet extends SheetHead {
  /** From A1. */
  inputs: {
    headings: [label: string, value: string, note: string]
    rows: [label: string, value: number | string, format: CellFormat, note: string][]
  }
  /** From E1. */
  summary: {
    headings: [label: string, value: string]
    rows: [label: string, formula: string, format: CellFormat][]
  }
  /** Below both, after an empty row. */
  table: {
    keyHeading: string
    /** One row for each. */
    keys: readonly string[] | ((rows: readonly SeedRow[]) => readonly string[])
    /** By heading. */
    columns: Record<string, FormulaColumn<string | ((key: string, index: number) => string)>>
    totalLabel: string
  }
}
