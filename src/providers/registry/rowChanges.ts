import { findCatalogTable } from '@/providers/common/findCatalogTable'
import type { RowEditor } from '@/providers/dataSourceProvider'
import { resolveDeletePkEntries } from '@/providers/rowEdits/deleteEntries'
import { buildPreviewDeleteStatement } from '@/providers/rowEdits/deleteStatement'
import { extractFailedColumnFromError } from '@/providers/rowEdits/failedColumn'
import { resolveInsertEntries } from '@/providers/rowEdits/insertEntries'
import { buildPreviewInsertStatement } from '@/providers/rowEdits/insertStatement'
import type {
  DeleteRowPreview,
  DeleteRowRequest,
  DeleteRowResult,
  InsertRowPreview,
  InsertRowRequest,
  InsertRowResult,
} from '@/shared/data/rowEdits'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { TableRef } from '@/shared/data/tableRef'
import type { Failure } from '@/shared/outcome'
import type { ActiveConnectionEntry } from './liveConnections'

interface InsertTargetMeta {
  isView: boolean
  table?: CatalogTable
}

const resolveInsertTargetMeta = (
  { catalog }: ActiveConnectionEntry,
  schema: string,
  tableName: string,
): InsertTargetMeta =>
  findCatalogTable(catalog.views, schema, tableName)
    ? { isView: true }
    : { isView: false, table: findCatalogTable(catalog.tables, schema, tableName) }

/** A table whose rows may be changed, with what is known of it, or why they may not. */
type Target = { ok: true; editor: RowEditor; table?: CatalogTable } | Failure

const REFUSALS = {
  insert: { what: 'inserting rows', view: 'Cannot insert rows into a view.' },
  delete: { what: 'deleting rows', view: 'Cannot delete rows from a view.' },
}

const findTarget = (
  entry: ActiveConnectionEntry,
  { schema, tableName }: TableRef,
  change: keyof typeof REFUSALS,
): Target => {
  const { profile, provider } = entry
  const { what, view } = REFUSALS[change]
  const refuse = (error: string): Target => ({ ok: false, error })
  if (profile.readOnly) return refuse(`This connection is configured as read-only; ${what} is disabled.`)
  if (!provider.rowEditor || provider.capabilities.isReadOnly) {
    const subject = what.charAt(0).toUpperCase() + what.slice(1)
    return refuse(`${subject} is not supported for read-only ${provider.type} data sources.`)
  }
  const { isView, table } = resolveInsertTargetMeta(entry, schema, tableName)
  return isView ? refuse(view) : { ok: true, editor: provider.rowEditor, table }
}

const changeEstimate = (table: CatalogTable | undefined, difference: number): void => {
  if (table?.rowCountEstimate === undefined) return
  table.rowCountEstimate = Math.max(table.rowCountEstimate + difference, 0)
}

export const previewInsertRow = (
  entry: ActiveConnectionEntry,
  request: InsertRowRequest,
): InsertRowPreview => {
  const target = findTarget(entry, request, 'insert')
  if (!target.ok) return { ...target, sqlPreview: '', columns: [] }
  const { dialect } = entry.provider.capabilities
  return buildPreviewInsertStatement(request, dialect, false, target.table?.columns)
}

export const insertTableRow = async (
  entry: ActiveConnectionEntry,
  request: InsertRowRequest,
): Promise<InsertRowResult> => {
  const target = findTarget(entry, request, 'insert')
  if (!target.ok) return { ...target, rowsAffected: 0, sqlPreview: '' }
  const { editor, table } = target
  const resolved = resolveInsertEntries(request.values, table?.columns)
  if (!resolved.ok) return { ...resolved, rowsAffected: 0, sqlPreview: '' }

  const values = Object.fromEntries(resolved.entries.map(({ column, value }) => [column, value]))
  const result = await editor.insertTableRow({ ...request, values })
  if (result.ok) {
    changeEstimate(table, result.rowsAffected || 1)
    return result
  }
  const failedColumn = result.failedColumn ?? extractFailedColumnFromError(result.error, table?.columns)
  return { ...result, failedColumn }
}

export const previewDeleteRow = (
  entry: ActiveConnectionEntry,
  request: DeleteRowRequest,
): DeleteRowPreview => {
  const target = findTarget(entry, request, 'delete')
  if (!target.ok) return { ...target, sqlPreview: '' }
  const { dialect } = entry.provider.capabilities
  return buildPreviewDeleteStatement(request, dialect, false, target.table?.columns)
}

export const deleteTableRow = async (
  entry: ActiveConnectionEntry,
  request: DeleteRowRequest,
): Promise<DeleteRowResult> => {
  const target = findTarget(entry, request, 'delete')
  if (!target.ok) return { ...target, rowsAffected: 0, sqlPreview: '' }
  const { editor, table } = target
  const resolved = resolveDeletePkEntries(request.primaryKeyValues, table?.columns)
  if (!resolved.ok) return { ...resolved, rowsAffected: 0, sqlPreview: '' }

  const primaryKeyValues = Object.fromEntries(resolved.entries.map(({ column, value }) => [column, value]))
  const result = await editor.deleteTableRow({ ...request, primaryKeyValues })
  if (result.ok) changeEstimate(table, -result.rowsAffected)
  return result
}
