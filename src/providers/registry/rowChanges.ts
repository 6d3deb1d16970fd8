/*
 * Checks whether rows of a table may be inserted or deleted, then hands the request to the
 * provider's row editor. Preview and execution share findTarget, so both are refused for the same
 * reasons in the same words. A refusal comes back as a result with empty fields, not as an
 * exception. After a successful change the row estimate in the connection's catalog is adjusted in
 * place, without reading the catalog again.
 */
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import type { RowEditor } from '@/providers/dataSourceProvider'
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

/** A table whose rows may be changed, with what is known of it, or why they may not. */
type Target = { ok: true; editor: RowEditor; table?: CatalogTable } | Failure

const REFUSALS = {
  insert: { what: 'inserting rows', view: 'Cannot insert rows into a view.' },
  delete: { what: 'deleting rows', view: 'Cannot delete rows from a view.' },
}

/**
 * The first reason wins: the connection's read-only setting, then what the provider can do, then
 * whether the name is a view. A table that the catalog doesn't know is still accepted, with table
 * undefined; only its estimate can't be kept.
 */
const findTarget = (
  { profile, provider, catalog }: ActiveConnectionEntry,
  { schema, tableName }: TableRef,
  change: keyof typeof REFUSALS,
): Target => {
  const { what, view } = REFUSALS[change]
  const refuse = (error: string): Target => ({ ok: false, error })
  if (profile.readOnly) return refuse(`This connection is configured as read-only; ${what} is disabled.`)
  if (!provider.rowEditor || provider.capabilities.isReadOnly) {
    const subject = what.charAt(0).toUpperCase() + what.slice(1)
    return refuse(`${subject} is not supported for read-only ${provider.type} data sources.`)
  }
  if (findCatalogTable(catalog.views, schema, tableName)) return refuse(view)
  return { ok: true, editor: provider.rowEditor, table: findCatalogTable(catalog.tables, schema, tableName) }
}

/**
 * An unknown estimate stays unknown instead of starting from the difference. A known one stops at
 * zero: 2 rows less 5 deleted ones gives 0, not -3.
 */
const changeEstimate = (table: CatalogTable | undefined, difference: number): void => {
  if (table?.rowCountEstimate === undefined) return
  table.rowCountEstimate = Math.max(table.rowCountEstimate + difference, 0)
}

export const previewInsertRow = async (
  entry: ActiveConnectionEntry,
  request: InsertRowRequest,
): Promise<InsertRowPreview> => {
  const target = findTarget(entry, request, 'insert')
  return target.ok ? target.editor.previewInsertRow(request) : { ...target, sqlPreview: '', columns: [] }
}

export const insertTableRow = async (
  entry: ActiveConnectionEntry,
  request: InsertRowRequest,
): Promise<InsertRowResult> => {
  const target = findTarget(entry, request, 'insert')
  if (!target.ok) return { ...target, rowsAffected: 0, sqlPreview: '' }
  const result = await target.editor.insertTableRow(request)
  // A success that reports 0 affected rows still counts as one inserted row.
  if (result.ok) changeEstimate(target.table, result.rowsAffected || 1)
  return result
}

export const previewDeleteRow = async (
  entry: ActiveConnectionEntry,
  request: DeleteRowRequest,
): Promise<DeleteRowPreview> => {
  const target = findTarget(entry, request, 'delete')
  return target.ok ? target.editor.previewDeleteRow(request) : { ...target, sqlPreview: '' }
}

export const deleteTableRow = async (
  entry: ActiveConnectionEntry,
  request: DeleteRowRequest,
): Promise<DeleteRowResult> => {
  const target = findTarget(entry, request, 'delete')
  if (!target.ok) return { ...target, rowsAffected: 0, sqlPreview: '' }
  const result = await target.editor.deleteTableRow(request)
  // Here a count of 0 is taken as it is and leaves the estimate unchanged.
  if (result.ok) changeEstimate(target.table, -result.rowsAffected)
  return result
}
