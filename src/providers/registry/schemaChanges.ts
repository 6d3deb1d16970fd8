/*
 * Turns a requested change to a table's schema into SQL, judges its risk and, on demand, runs it.
 * Applying starts with the same preview that the user can ask for, so the refusals, the SQL and
 * the need for confirmation are worked out anew each time and not taken from the caller. The SQL
 * runs through the provider's row editor, and the catalog is refreshed afterwards. Refusals and
 * failures of the build come back as results with ok false.
 */
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import type { DataSourceProvider } from '@/providers/dataSourceProvider'
import { analyzeSqlSafety } from '@/providers/safety/analyzeSqlSafety'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SchemaDdlRequest, SchemaDdlResult } from '@/shared/data/schemaDdl'
import { buildSchemaDdlSql } from '@/shared/sql/ddl/buildSchemaDdlSql'
import { isSchemaDdlSupportedDialect } from '@/shared/sql/ddl/ddlTarget'
import type { ActiveConnectionEntry } from './liveConnections'

/**
 * Spaces around the name and letter case don't count, so " IX_Users " matches "ix_users".
 */
const isSameName = (a: string, b: string): boolean => a.trim().toLowerCase() === b.trim().toLowerCase()

const describeUnsupported = ({ type }: DataSourceProvider): string =>
  `Schema DDL operations are not supported for read-only ${type} data sources.`

/**
 * Gives the first reason against the operation, or undefined when there is none. An index that the
 * catalog doesn't list is not refused here, because only a listed one is known to belong to the
 * primary key.
 */
const findRefusal = (
  { profile, provider, catalog }: ActiveConnectionEntry,
  { schema, tableName, operation }: SchemaDdlRequest,
): string | undefined => {
  const { isReadOnly, dialect } = provider.capabilities
  if (profile.readOnly) {
    return 'This connection is configured as read-only; schema DDL operations are disabled.'
  }
  if (isReadOnly || !isSchemaDdlSupportedDialect(dialect)) return describeUnsupported(provider)
  if (findCatalogTable(catalog.views, schema, tableName)) {
    return 'Schema and index DDL operations cannot be executed on views.'
  }
  if (operation.kind !== 'drop_index') return
  const index = findCatalogTable(catalog.tables, schema, tableName)?.indexes.find(({ name }) =>
    isSameName(name, operation.indexName),
  )
  if (index?.isPrimary) return 'Primary key indexes cannot be dropped from the Index Designer.'
}

export const previewSchemaDdl = async (
  entry: ActiveConnectionEntry,
  request: SchemaDdlRequest,
): Promise<SchemaDdlResult> => {
  const refusal = findRefusal(entry, request)
  if (refusal !== undefined) return { ok: false, sql: '', error: refusal }
  const { dialect } = entry.provider.capabilities
  const build = buildSchemaDdlSql(request.operation, dialect, request)
  if (!build.ok) return { ok: false, sql: '', warnings: build.warnings, error: build.error }
  const safety = await analyzeSqlSafety(build.sql, dialect)
  // On a production connection even a statement that the analysis lets pass needs confirmation.
  const requiresConfirmation = safety.requiresConfirmation || entry.profile.environment === 'production'
  return { ok: true, sql: build.sql, safety, warnings: build.warnings, requiresConfirmation }
}

export const applySchemaDdl = async (
  entry: ActiveConnectionEntry,
  request: SchemaDdlRequest,
  refreshCatalog: () => Promise<SchemaCatalog>,
): Promise<SchemaDdlResult> => {
  const preview = await previewSchemaDdl(entry, request)
  if (!preview.ok) return preview
  const { sql, safety } = preview
  // Only a literal true confirms. The refusal carries the SQL and its safety, so that the caller
  // can show them and send the request again with confirmed set.
  if (preview.requiresConfirmation && request.confirmed !== true) {
    const error =
      entry.profile.environment === 'production'
        ? 'Explicit confirmation is required to execute schema DDL on a Production connection.'
        : 'Explicit confirmation is required before executing this schema DDL operation.'
    return { ok: false, sql, safety, requiresConfirmation: true, error }
  }
  const altered = await entry.provider.rowEditor?.alterTable(request, sql, request.queryId)
  // Without a rowEditor altered is undefined, and the error falls back to the text for unsupported
  // sources.
  if (!altered?.ok) {
    return { ok: false, sql, safety, error: altered?.error ?? describeUnsupported(entry.provider) }
  }

  // The change is made: a catalog that can't be read now doesn't undo it.
  const catalog = await refreshCatalog().catch(() => undefined)
  return { ok: true, sql, safety, catalog }
}
