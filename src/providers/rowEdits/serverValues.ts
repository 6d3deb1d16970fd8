import type { RowEditor } from '@/providers/dataSourceProvider'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { TableEditRequest } from '@/shared/data/rowEdits'
import type { TableRef } from '@/shared/data/tableRef'
import type { RowEditDriver } from './rowEditDriver'
import { createRowEditor } from './rowEditor'
import { toServerValue } from './shownValues'

/** For the servers that don't take every value as the results show it. */
export const createServerValueEditor = (driver: RowEditDriver): RowEditor => {
  const editor = createRowEditor(driver)
  const createWriter = (table: TableRef) => {
    const { columns } = driver.describeTarget(table)
    const write = (name: string, value: CellValue) => toServerValue(value, name, columns)
    const writeRow = (values: RowValues): RowValues =>
      Object.fromEntries(Object.entries(values).map(([name, value]) => [name, write(name, value)]))
    return { write, writeRow }
  }
  const writeEdits = (request: TableEditRequest): TableEditRequest => {
    const { write, writeRow } = createWriter(request)
    const updates = request.updates.map((update) => ({
      ...update,
      primaryKey: writeRow(update.primaryKey),
      newValue: write(update.column, update.newValue),
    }))
    return { ...request, updates }
  }
  return {
    ...editor,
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
