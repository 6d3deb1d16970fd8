/*
 * Builds a row editor from a driver and passes the values of each request through `translate`
 * before the editor writes any SQL. Previews and real changes take the same path, so the SQL that
 * is shown is made from the same values as the SQL that runs. Requests are copied, not altered.
 */
import type { RowEditor } from '@/providers/dataSourceProvider'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { DeleteRowRequest, InsertRowRequest, TableEditRequest } from '@/shared/data/rowEdits'
import type { TableRef } from '@/shared/data/tableRef'
import type { RowEditDriver } from './rowEditDriver'
import { createRowEditor } from './rowEditor'
import { toServerValue } from './shownValues'

export type TranslateValue = (value: CellValue, columnName: string, table: TableRef) => CellValue

/** For the engines that don't take every value as the results show it. */
export const createServerValueEditor = (
  driver: RowEditDriver,
  translate: TranslateValue = (value, name, table) =>
    toServerValue(value, name, driver.describeTarget(table).columns),
): RowEditor => {
  const editor = createRowEditor(driver)
  // The names stay as they are and only the values change. Callers pass the whole request as
  // `table`, since it carries the names of its table.
  const writeRow = (values: RowValues, table: TableRef): RowValues =>
    Object.fromEntries(Object.entries(values).map(([name, value]) => [name, translate(value, name, table)]))
  const writeEdits = (request: TableEditRequest): TableEditRequest => {
    // Key values are translated too, because the WHERE has to compare them in the form the server
    // takes; oldValue stays untouched.
    const updates = request.updates.map((update) => ({
      ...update,
      primaryKey: writeRow(update.primaryKey, request),
      newValue: translate(update.newValue, update.column, request),
    }))
    return { ...request, updates }
  }
  const writeInsert = (request: InsertRowRequest) => ({
    ...request,
    values: writeRow(request.values, request),
  })
  const writeDelete = (request: DeleteRowRequest) => ({
    ...request,
    primaryKeyValues: writeRow(request.primaryKeyValues, request),
  })
  return {
    ...editor,
    // Translation runs before the editor is called. Being async, these methods turn an error
    // thrown there into a rejected promise, so callers need to handle failures in one way only.
    previewTableEdits: async (request) => editor.previewTableEdits(writeEdits(request)),
    applyTableEdits: async (request) => editor.applyTableEdits(writeEdits(request)),
    previewInsertRow: async (request) => editor.previewInsertRow(writeInsert(request)),
    insertTableRow: async (request) => editor.insertTableRow(writeInsert(request)),
    previewDeleteRow: async (request) => editor.previewDeleteRow(writeDelete(request)),
    deleteTableRow: async (request) => editor.deleteTableRow(writeDelete(request)),
  }
}
