/*
 * Takes requests that name a connection, finds the open entry for it and passes them to that
 * entry's provider or to the helpers for row changes, schema changes and table previews. An entry
 * holds profile, provider and catalog together, so methods that need them begin with ensureActive.
 * Queries, reads, table previews and applied schema changes go through awaitConnection instead,
 * which tracks the wait under the query's id so that cancelQuery can reach it. Providers are
 * loaded on first use and shared by type.
 */
import { randomUUID } from 'node:crypto'
import { answerQuery } from '@/providers/common/answerQuery'
import { buildCreateTableDdl } from '@/providers/common/createTableDdl'
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { RunningQueries } from '@/providers/common/runningQueries'
import type { DataSourceProvider } from '@/providers/dataSourceProvider'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { type ConnectionSecrets, completeSecrets } from '@/shared/connections/connectionSecrets'
import { describeLostServer } from '@/shared/connections/noAnswer'
import type { SessionState } from '@/shared/connections/sessionState'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type {
  DeleteRowPreview,
  DeleteRowRequest,
  DeleteRowResult,
  InsertRowPreview,
  InsertRowRequest,
  InsertRowResult,
  TableEditPreview,
  TableEditRequest,
  TableEditResult,
} from '@/shared/data/rowEdits'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SchemaDdlRequest, SchemaDdlResult } from '@/shared/data/schemaDdl'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { TablePreviewRequest } from '@/shared/data/tablePreviewRequest'
import type { Failure } from '@/shared/outcome'
import { describeOpenParameters } from '@/shared/sql/parameters/describeOpenParameters'
import { type ActiveConnectionEntry, LiveConnections } from './liveConnections'
import { PROVIDER_LOADERS, type ProviderLoaders } from './providerLoaders'
import { deleteTableRow, insertTableRow, previewDeleteRow, previewInsertRow } from './rowChanges'
import type { SavedConnections } from './savedConnections'
import { applySchemaDdl, previewSchemaDdl } from './schemaChanges'
import { previewTable } from './tablePreview'

/** The back end's one door to the databases. Saved connections are opened when they are needed. */
export class ProviderRegistry {
  /**
   * Holds promises, not finished providers, so that calls arriving while a type is still loading
   * share that one load.
   */
  private readonly providers = new Map<DataSourceType, Promise<DataSourceProvider>>()
  private readonly connections: LiveConnections
  private readonly arrivals = new RunningQueries()

  constructor(
    private readonly saved: SavedConnections,
    private readonly loaders: ProviderLoaders = PROVIDER_LOADERS,
  ) {
    // The callback makes LiveConnections use the same provider instances as this class.
    this.connections = new LiveConnections(saved, (type) => this.getProvider(type))
  }

  async getProvider(type: DataSourceType): Promise<DataSourceProvider> {
    // No await stands between this lookup and the set below, so two calls for one type can't both
    // start its loader. A type without a loader gives undefined and fails before anything is
    // stored.
    const provider = this.providers.get(type) ?? this.loaders[type]?.()
    if (!provider) throw new Error(`Unsupported data source type: ${type}`)
    this.providers.set(type, provider)
    return provider
  }

  isConnected(connectionId: string): boolean {
    return this.connections.get(connectionId) !== undefined
  }

  getActiveProfile(connectionId: string): ConnectionProfile | null {
    return this.connections.get(connectionId)?.profile ?? null
  }

  /**
   * An open connection's profile comes first; the saved one is looked up only when there is none.
   * The provider has to be loaded, but the connection needn't be open.
   */
  async getDialect(connectionId: string): Promise<SqlDialect> {
    const { type } = this.getActiveProfile(connectionId) ?? (await this.connections.findProfile(connectionId))
    return (await this.getProvider(type)).capabilities.dialect
  }

  /** Secrets that the input leaves out are the stored ones. */
  async testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const provider = await this.getProvider(input.type)
    // Input without an id has nothing stored to look up, so it is completed from an empty set.
    const stored = input.id ? await this.saved.getSecrets(input.id) : {}
    return provider.testConnection({ ...input, ...completeSecrets(input, stored) })
  }

  async connect(profile: ConnectionProfile, secrets?: ConnectionSecrets): Promise<SchemaCatalog> {
    return (await this.connections.connect(profile, secrets)).catalog
  }

  async connectById(connectionId: string): Promise<SchemaCatalog> {
    return (await this.connections.connectById(connectionId)).catalog
  }

  listSessions(): SessionState[] {
    return this.connections.listSessions()
  }

  disconnect(connectionId: string): Promise<void> {
    return this.connections.disconnect(connectionId)
  }

  disconnectAll(): Promise<void> {
    return this.connections.disconnectAll()
  }

  ensureActive(connectionId: string): Promise<ActiveConnectionEntry> {
    return this.connections.ensureActive(connectionId)
  }

  /**
   * Without forceRefresh the answer is the catalog that the entry already holds, however old. With
   * it the catalog is read anew and replaces the one in the entry, which getTableDdl and the row
   * and schema changes consult.
   */
  async getCatalog(connectionId: string, forceRefresh = false): Promise<SchemaCatalog> {
    const entry = await this.ensureActive(connectionId)
    if (!forceRefresh) return entry.catalog
    // Comes before the read, so that a missing file throws and the entry keeps the catalog it had.
    await this.requireFile(connectionId)
    entry.catalog = await entry.provider.getCatalog(connectionId)
    return entry.catalog
  }

  /** For whatever passes for new rows: an open connection goes on answering after its file is gone. */
  async requireFile(connectionId: string): Promise<void> {
    // Doesn't connect: the user may have disconnected during a read.
    const entry = this.connections.get(connectionId)
    // Only the answer 'missing' throws. With no open connection, or a provider without checkFile,
    // the optional calls give undefined and the method returns quietly.
    if ((await entry?.provider.checkFile?.(connectionId)) === 'missing')
      throw new Error(`File not found: ${entry?.profile.filePath}`)
  }

  /** Null when the connection can't be made. */
  async getCachedCatalog(connectionId: string): Promise<SchemaCatalog | null> {
    // This can open the connection, since getCatalog calls ensureActive. Any failure on the way
    // becomes null.
    return this.getCatalog(connectionId).catch(() => null)
  }

  /**
   * Prefers what the catalog knows. The text stored with the table wins. A table that is unknown
   * or has no columns is left to the provider, under the names the caller gave. A provider that
   * sets tellsTableDdl is asked with the catalog's own spelling of the names. Only after these is
   * a statement put together from the columns and foreign keys.
   */
  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const { provider, catalog } = await this.ensureActive(connectionId)
    const table = findCatalogTable(catalog.tables, schema, tableName)
    if (table?.ddl) return table.ddl
    if (!table?.columns.length) return provider.getTableDdl(connectionId, schema, tableName)
    if (provider.tellsTableDdl) return provider.getTableDdl(connectionId, table.schema, table.name)
    const { dialect } = provider.capabilities
    return buildCreateTableDdl(table.schema, table.name, table.columns, table.foreignKeys, dialect)
  }

  async previewTable(request: TablePreviewRequest): Promise<QueryResult> {
    const entry = await this.awaitConnection(request)
    return tellLoss(entry, await previewTable(entry, request))
  }

  /** The text as the rules of its dialect read it, whatever the open connection's server makes of quotes. */
  async writeInUsualMode(connectionId: string, sql: string): Promise<string> {
    // The text comes back as given when the connection isn't open or its provider has no such
    // method, so callers needn't check first.
    const provider = this.connections.get(connectionId)?.provider
    return (await provider?.writeInUsualMode?.(connectionId, sql)) ?? sql
  }

  /** Runs what the user typed, in the user's session. */
  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    const entry = await this.awaitConnection(request)
    return tellLoss(entry, await entry.provider.executeQuery(request))
  }

  /** Reads for the program itself: this can change nothing, and can't ask the user for a parameter. */
  async readQuery(request: ReadRequest): Promise<QueryResult> {
    const entry = await this.awaitConnection(request)
    const { provider } = entry
    const { dialect } = provider.capabilities
    const error = describeOpenParameters(request.sql, dialect)
    // The refusal takes the form of a query result with no result sets and the error set, and the
    // provider's readQuery isn't called. The connection is needed even for this, because the
    // dialect comes from its provider.
    if (error) return answerQuery(request, dialect, async () => ({ resultSets: [], error }))
    return tellLoss(entry, await provider.readQuery(request))
  }

  async cancelQuery(connectionId: string, queryId: string): Promise<boolean> {
    const provider = this.connections.get(connectionId)?.provider
    // A query first waits for its connection and then runs in the provider, so both are asked in
    // that order. Once the wait is cancelled, the provider isn't asked. Without an open connection
    // the provider's part is undefined, which becomes false.
    return (
      (await this.arrivals.cancel(queryId)) || (await provider?.cancelQuery(connectionId, queryId)) || false
    )
  }

  /**
   * Without a rowEditor the refusal carries the same fields as a preview, left empty, so that
   * callers can read both alike.
   */
  async previewTableEdits(request: TableEditRequest): Promise<TableEditPreview> {
    const { provider } = await this.ensureActive(request.connectionId)
    return (
      provider.rowEditor?.previewTableEdits(request) ?? {
        ...refuseInlineEdits(provider),
        statements: [],
        sqlPreview: '',
      }
    )
  }

  async applyTableEdits(request: TableEditRequest): Promise<TableEditResult> {
    const { provider } = await this.ensureActive(request.connectionId)
    // The counts of a refusal are 0 because no statement was run.
    return (
      provider.rowEditor?.applyTableEdits(request) ?? {
        ...refuseInlineEdits(provider),
        rowsAffected: 0,
        statementsExecuted: 0,
        sqlPreview: '',
      }
    )
  }

  /**
   * The call inside goes to the imported function of the same name, not back to this method. It
   * takes the whole entry because its checks need profile, provider and catalog.
   */
  async previewInsertRow(request: InsertRowRequest): Promise<InsertRowPreview> {
    return previewInsertRow(await this.ensureActive(request.connectionId), request)
  }

  async insertTableRow(request: InsertRowRequest): Promise<InsertRowResult> {
    return insertTableRow(await this.ensureActive(request.connectionId), request)
  }

  async previewDeleteRow(request: DeleteRowRequest): Promise<DeleteRowPreview> {
    return previewDeleteRow(await this.ensureActive(request.connectionId), request)
  }

  async deleteTableRow(request: DeleteRowRequest): Promise<DeleteRowResult> {
    return deleteTableRow(await this.ensureActive(request.connectionId), request)
  }

  async previewSchemaDdl(request: SchemaDdlRequest): Promise<SchemaDdlResult> {
    return previewSchemaDdl(await this.ensureActive(request.connectionId), request)
  }

  async applySchemaDdl(request: SchemaDdlRequest): Promise<SchemaDdlResult> {
    const entry = await this.awaitConnection(request)
    // The refresh is passed as a callback so that it runs only after the change has succeeded.
    // True forces a new read, since the catalog held until then doesn't show the change.
    return applySchemaDdl(entry, request, () => this.getCatalog(request.connectionId, true))
  }

  /** To open it may take long, and what waits for it can be cancelled meanwhile. */
  private awaitConnection({
    connectionId,
    queryId = randomUUID(),
  }: Pick<QueryRequest, 'connectionId' | 'queryId'>): Promise<ActiveConnectionEntry> {
    // A request without a queryId is tracked under a random one, which its caller never learns and
    // so can't cancel by.
    return this.arrivals.track(queryId, () => this.ensureActive(connectionId))
  }
}

/**
 * A result without an error passes through as the same object. Otherwise a copy gets the error as
 * describeLostServer words it, and keeps the other fields, such as the result sets.
 */
const tellLoss = ({ profile }: ActiveConnectionEntry, result: QueryResult): QueryResult =>
  result.error === undefined ? result : { ...result, error: describeLostServer(result.error, profile.name) }

const refuseInlineEdits = ({ type }: DataSourceProvider): Failure => ({
  ok: false,
  error: `Inline editing is not supported for read-only ${type} data sources.`,
})
