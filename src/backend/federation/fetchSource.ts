/*
 * Reads the rows of one table or saved query from another connection, ready to be copied into a
 * session. fetchSource makes sure the connection is active, then hands over to the reader for the
 * source's kind. Both readers return the rows with the source, completed by names they found on
 * the way, and report failure by throwing. The shared end settles the columns, notes whether rows
 * were left out and trims to the budget. Nothing is written here; the session does the loading.
 */
import type { SavedQueryStore } from '@/backend/queries/savedQueryStore'
import type { ItemStoreAccess } from '@/backend/stores/itemStoreAccess'
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import type { ActiveConnectionEntry } from '@/providers/registry/liveConnections'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import { isLostServer } from '@/shared/connections/noAnswer'
import type { RowValues } from '@/shared/data/cellValue'
import type { QueryResult, ResultColumn, ResultSet } from '@/shared/data/queryResult'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { StagedSource } from '@/shared/federation/federationSession'
import {
  type FederationSavedQuerySource,
  type FederationSource,
  type FederationSourceSpec,
  type FederationTableSource,
  nameOfSource,
  toFederationSource,
} from '@/shared/federation/federationSource'
import { trimmed } from '@/shared/storedValues'
import { wrapSourceSqlWithRowBudget } from './sourceSql'

const DEFAULT_SOURCE_FETCH_TIMEOUT_MS = 45_000

/** A session's only road to other connections. */
export interface FederationProviderLookup {
  providers: Pick<ProviderRegistry, 'ensureActive' | 'requireFile' | 'previewTable' | 'readQuery'>
  savedQueries: Pick<ItemStoreAccess<SavedQueryStore>, 'get'>
}

export interface FetchRequest {
  spec: FederationSourceSpec
  /**
   * Becomes the table's name in the session. Here it only serves error messages, where the source
   * has no name of its own.
   */
  alias: string
  rowBudget: number
}

export interface FetchedSource {
  /**
   * What is known of the staged source before loading. The session adds the id, alias and counts.
   */
  origin: FederationSource & Pick<StagedSource, 'connectionName' | 'engineType' | 'environment' | 'truncated'>
  columns: Pick<ResultColumn, 'name' | 'dataType'>[]
  /** In lower case. */
  keyNames: string[]
  rows: RowValues[]
}

interface Answer {
  /** The source, completed with the names that the request left out. */
  source: FederationSource
  resultSet: ResultSet
  /**
   * Absent for a saved query, and for a table that the catalog doesn't list.
   */
  catalogColumns?: CatalogColumn[]
}

const requireRows = (
  { resultSets: [resultSet], error }: QueryResult,
  task: string,
  nothing: string,
): ResultSet => {
  // An error outweighs any rows that came with it. A lost server's message passes unchanged,
  // without the prefix that other errors get.
  if (error !== undefined) throw new Error(isLostServer(error) ? error : `Failed to ${task}: ${error}`)
  if (!resultSet) throw new Error(nothing)
  return resultSet
}

const fetchTable = async (
  { providers }: FederationProviderLookup,
  { catalog }: ActiveConnectionEntry,
  source: FederationTableSource,
  { rowBudget }: FetchRequest,
): Promise<Answer> => {
  const { connectionId, tableName } = source
  if (!tableName) throw new Error('A table or view name is required to stage a table source.')
  const table = findCatalogTable([...catalog.tables, ...catalog.views], source.schemaName ?? '', tableName)
  // Without a schema in the request, the catalog's is used and stored with the source. If `orders`
  // is found in `sales`, the preview reads `sales.orders`, and a later refresh already knows the
  // schema.
  const schemaName = source.schemaName ?? table?.schema
  const answer = await providers.previewTable({
    connectionId,
    schema: schemaName ?? '',
    tableName,
    limit: rowBudget,
    timeoutMs: DEFAULT_SOURCE_FETCH_TIMEOUT_MS,
  })
  const nothing = `Upstream table "${tableName}" returned no result set.`
  const resultSet = requireRows(answer, `fetch table "${tableName}"`, nothing)
  return { source: { ...source, schemaName }, resultSet, catalogColumns: table?.columns }
}

/** Around a query, servers refuse two columns of the same name, and SQL Server also unnamed columns. */
const COLUMN_NAMES_REFUSED = /\b(?:ER_DUP_FIELDNAME|ORA-00918|Msg 815[56])\b/

const fetchSavedQuery = async (
  { providers, savedQueries }: FederationProviderLookup,
  { profile, catalog: { dialect } }: ActiveConnectionEntry,
  source: FederationSavedQuerySource,
  { spec, alias, rowBudget }: FetchRequest,
): Promise<Answer> => {
  const { connectionId, savedQueryId } = source
  let { savedQueryName } = source
  // SQL sent along with the request wins; the stored query is read only when there is none.
  let sql = 'savedQuerySql' in spec ? trimmed(spec.savedQuerySql) : ''
  if (!sql && savedQueryId) {
    const query = await savedQueries.get(savedQueryId)
    if (!query) throw new Error(`Saved query "${savedQueryId}" was not found.`)
    // A query written for one connection must not run against another, where the same names may
    // mean other tables.
    if (query.connectionId !== connectionId) {
      throw new Error(`Saved query "${query.name}" belongs to a different connection than "${profile.name}".`)
    }
    sql = query.sql.trim()
    savedQueryName ??= query.name
  }
  if (!sql) throw new Error('A saved query with non-empty SQL is required.')
  // Checks the text before it is wrapped, in the dialect of the upstream server. That covers both
  // runs below, since the second sends this same text bare.
  const check = isReadOnlySelectSql(sql, dialect)
  if (!check.ok) throw new Error(`Saved query blocked by read-only safety guard: ${check.reason}`)

  // One more row shows whether the budget cut the result.
  const limit = rowBudget + 1
  const run = (text: string) =>
    providers.readQuery({
      connectionId,
      sql: text,
      pageSize: limit,
      maxRows: limit,
      timeoutMs: DEFAULT_SOURCE_FETCH_TIMEOUT_MS,
    })
  const capped = await run(wrapSourceSqlWithRowBudget(sql, dialect, limit))
  // On its own the query may have such columns, so it runs again without the wrapper. The row
  // limit then rests on pageSize and maxRows. Any other error stays as the answer.
  const answer = COLUMN_NAMES_REFUSED.test(capped.error ?? '') ? await run(sql) : capped
  const task = `execute saved query "${savedQueryName ?? savedQueryId ?? alias}"`
  const resultSet = requireRows(answer, task, 'Saved query returned no result set.')
  return { source: { ...source, savedQueryName }, resultSet }
}

/** Reads the rows of a source, no more than its budget. Opens the source's connection when it isn't open. */
export const fetchSource = async (
  lookup: FederationProviderLookup,
  request: FetchRequest,
): Promise<FetchedSource> => {
  const { spec, alias, rowBudget } = request
  // Widened to a string so that a kind outside the declared union can be tested and named. This
  // comes before any connection is opened.
  const kind: string = spec.kind
  if (kind !== 'table' && kind !== 'saved_query')
    throw new Error(`Unsupported federation source kind: ${kind}`)
  const asked = toFederationSource(spec)
  const upstream = await lookup.providers.ensureActive(asked.connectionId)
  await lookup.providers.requireFile(asked.connectionId)
  const {
    source,
    resultSet,
    catalogColumns = [],
  } = await (asked.kind === 'table'
    ? fetchTable(lookup, upstream, asked, request)
    : fetchSavedQuery(lookup, upstream, asked, request))

  // A result without columns borrows those of the catalog, so that an empty table can still be
  // staged. A saved query has no such substitute and fails below.
  const columns = resultSet.columns.length > 0 ? resultSet.columns : catalogColumns
  if (columns.length === 0) {
    throw new Error(`Source "${nameOfSource(source) || alias}" returned zero columns and cannot be staged.`)
  }
  const { name, type, environment = 'local' } = upstream.profile
  // With a budget of 1000, a saved query is asked for 1001 rows: if 1001 arrive, the source is
  // truncated and 1000 are kept; if 1000 arrive, it is complete. A table is asked for the budget
  // alone, so there the provider's flag has to tell.
  const truncated = resultSet.truncated === true || resultSet.rows.length > rowBudget
  return {
    origin: { ...source, connectionName: name, engineType: type, environment, truncated },
    columns,
    keyNames: catalogColumns
      .filter((column) => column.isPrimaryKey)
      .map((column) => column.name.toLowerCase()),
    rows: resultSet.rows.slice(0, rowBudget),
  }
}
