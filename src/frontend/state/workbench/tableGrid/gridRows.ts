import type { RowValues } from '@/shared/data/cellValue'
import type { QueryResult, ResultColumn, ResultSet } from '@/shared/data/queryResult'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { GridCellPatch, StagedCellEdit } from './tableGridSession'

/** A table's page is the first set of its result. */
const changePage = (result: QueryResult, change: (page: ResultSet) => ResultSet): QueryResult => {
  const [page, ...others] = result.resultSets
  return page ? { ...result, resultSets: [change(page), ...others] } : result
}

const withRows = (page: ResultSet, rows: RowValues[]): ResultSet => {
  const { totalRowCountEstimate: total = page.rows.length } = page
  const totalRowCountEstimate = Math.max(0, total + rows.length - page.rows.length)
  return { ...page, rows, rowCount: rows.length, totalRowCountEstimate }
}

export const patchCells = (result: QueryResult, patches: GridCellPatch[]): QueryResult =>
  changePage(result, (page) => {
    const rows = [...page.rows]
    for (const { rowIndex, column, value } of patches) {
      const row = rows[rowIndex]
      if (row) rows[rowIndex] = { ...row, [column]: value }
    }
    return { ...page, rows }
  })

const columnsFor = ({ columns }: CatalogTable, row: RowValues): ResultColumn[] =>
  columns.length > 0
    ? columns.map(({ name, dataType, nullable, isPrimaryKey, isIdentity }) => ({
        name,
        dataType,
        nullable,
        isPrimaryKey,
        isIdentity,
      }))
    : Object.keys(row).map((name) => ({ name, dataType: 'text', nullable: true }))

export const appendRow = (result: QueryResult, table: CatalogTable, row: RowValues): QueryResult => {
  const resultSets = result.resultSets.length
    ? result.resultSets
    : [{ columns: columnsFor(table, row), rows: [], rowCount: 0 }]
  return changePage({ ...result, resultSets }, (page) => withRows(page, [...page.rows, row]))
}

/** Adds rows that were in the table already, up to the end of the page. */
export const extendPage = (result: QueryResult, { rows, truncated }: ResultSet): QueryResult =>
  changePage(result, (page) => {
    const extended = [...page.rows, ...rows]
    return { ...page, rows: extended, rowCount: extended.length, truncated }
  })

export const removeRow = (result: QueryResult, rowIndex: number): QueryResult =>
  changePage(result, (page) =>
    page.rows[rowIndex] ? withRows(page, page.rows.toSpliced(rowIndex, 1)) : page,
  )

/** Staged edits stay on their rows when one of the rows goes. */
export const editsWithoutRow = (edits: StagedCellEdit[], removed: number): StagedCellEdit[] =>
  edits
    .filter(({ rowIndex }) => rowIndex !== removed)
    .map((edit) => (edit.rowIndex > removed ? { ...edit, rowIndex: edit.rowIndex - 1 } : edit))
