/*
 * Wraps a row editor so that date texts lose their closing Z before the inner editor sees them. A
 * wrapped call asks for the columns of its table, rewrites the values that belong to date columns
 * and hands on a copy of the request, so the caller's object stays as it was.
 */
import type { RowEditor } from '@/providers/dataSourceProvider'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { TableEditRequest } from '@/shared/data/rowEdits'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { TableRef } from '@/shared/data/tableRef'
import { findColumn } from './columnValues'

const DATE_TYPE = /^(date|datetime2?|smalldatetime|datetimeoffset|timestamp)\b/i
/** As the results show it. */
const SHOWN_DATE = /^(\d{4}-\d\d-\d\d)T(\d\d:\d\d:\d\d\.\d+)Z$/

type FindColumns = (table: TableRef) => readonly CatalogColumn[] | undefined

/** MySQL and SQL Server refuse dates that end as the results show them, with the mark of UTC. */
export const writeServerDates = (editor: RowEditor, findColumns: FindColumns): RowEditor => {
  // With no known columns no type is found, and the values pass as they came.
  const createWriter = (table: TableRef) => {
    const columns = findColumns(table) ?? []
    // In a datetime column, '2024-04-01T10:20:30.000Z' becomes '2024-04-01T10:20:30.000'. The
    // pattern spans the whole text and needs a fraction, so a plain '2024-04-01' doesn't match and
    // stays the same.
    const write = (name: string, value: CellValue): CellValue =>
      typeof value === 'string' && DATE_TYPE.test(findColumn(columns, name)?.dataType ?? '')
        ? value.replace(SHOWN_DATE, '$1T$2')
        : value
    const writeRow = (values: RowValues): RowValues =>
      Object.fromEntries(Object.entries(values).map(([name, value]) => [name, write(name, value)]))
    return { write, writeRow }
  }
  const writeEdits = (request: TableEditRequest): TableEditRequest => {
    const { write, writeRow } = createWriter(request)
    // Keys are rewritten as well as new values, because they are compared in the WHERE.
    const updates = request.updates.map((update) => ({
      ...update,
      primaryKey: writeRow(update.primaryKey),
      newValue: write(update.column, update.newValue),
    }))
    return { ...request, updates }
  }
  return {
    ...editor,
    previewTableEdits: (request) => editor.previewTableEdits(writeEdits(request)),
    applyTableEdits: (request) => editor.applyTableEdits(writeEdits(request)),
    insertTableRow: (request) =>
      editor.insertTableRow({ ...request, values: createWriter(request).writeRow(request.values) }),
    deleteTableRow: (request) =>
      editor.deleteTableRow({
        ...request,
        primaryKeyValues: createWriter(request).writeRow(request.primaryKeyValues),
      }),
  }
}
