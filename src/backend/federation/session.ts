/*
 * Holds one sandbox: a DuckDB database in memory, plus a record of each source copied into it.
 * Adding or refreshing a source fetches its rows first, without holding the database, then loads
 * them in a turn of their own. The record changes only after the commit, so it matches the tables
 * that queries can see. Queries run through their own line, and their results are amended with
 * what the record knows about cut or missing sources.
 */
import { randomUUID } from 'node:crypto'
import { loadRowsIntoDuckDbTable } from '@/providers/duckdb/loadRowsIntoDuckDbTable'
import { type MemoryDatabase, openMemoryDatabase, shutOffFiles } from '@/providers/duckdb/memoryDatabase'
import { findMissingTable, QueryLine } from '@/providers/duckdb/queryLine'
import { formatExportCount } from '@/shared/counts'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import { buildUniqueAlias, isAliasTaken } from '@/shared/federation/aliases'
import { makeFederationConnectionId } from '@/shared/federation/federationConnectionId'
import type {
  FederationSessionSummary,
  FederationSourceRequest,
  StagedSource,
} from '@/shared/federation/federationSession'
import { nameOfSource } from '@/shared/federation/federationSource'
import { clampRowBudget, FEDERATION_DEFAULTS } from '@/shared/federation/limits'
import type { SandboxOpenWarning } from '@/shared/federation/savedSandbox'
import { quoteIdent } from '@/shared/sql/quoting'
import { sameName } from '@/shared/sql/sameName'
import { trimmed } from '@/shared/storedValues'
import {
  type FederationProviderLookup,
  type FetchedSource,
  type FetchRequest,
  fetchSource,
} from './fetchSource'

const { MAX_SOURCES_PER_SESSION } = FEDERATION_DEFAULTS

/** A private database in memory and the sources that were copied into it. */
export class FederationSession {
  readonly queries: QueryLine
  private readonly createdAt = new Date().toISOString()
  private lastUsedAt = this.createdAt
  private readonly sources = new Map<string, StagedSource>()
  /** The sources that are still being fetched. Each already takes up its alias and one place. */
  private readonly awaited = new Set<FetchRequest>()
  /** What the sandbox's recipe names besides, and could not be staged when it was opened. */
  unreached: SandboxOpenWarning[] = []

  /**
   * Private, so that a session can only come from open, with its database already prepared.
   */
  private constructor(
    readonly sessionId: string,
    public name: string,
    private readonly database: MemoryDatabase,
    private readonly lookup: FederationProviderLookup,
  ) {
    this.queries = new QueryLine(database)
  }

  static async open(sessionId: string, name: string, lookup: FederationProviderLookup) {
    const database = await openMemoryDatabase({ max_memory: '512MB', threads: '2' })
    try {
      // Must succeed before the session exists. If it fails, the database is closed here, since
      // nobody else holds it yet.
      await shutOffFiles(database)
    } catch (error) {
      await database.close()
      throw error
    }
    return new FederationSession(sessionId, name, database, lookup)
  }

  touch(): void {
    this.lastUsedAt = new Date().toISOString()
  }

  /** Its totals don't cover what a source's row budget has cut off, so the result names such sources. */
  async run(request: QueryRequest, timeoutMs: number): Promise<QueryResult> {
    const result = await this.queries.run(request, timeoutMs)
    if (result.error !== undefined) return { ...result, error: this.explainError(result.error) }
    // Looks for the alias as a whole word in the SQL, in any case. `orders` is found in `FROM
    // Orders` but not in `orders_2`, because the underscore counts as part of the word.
    const leftOut = [...this.sources.values()]
      .filter(({ alias, truncated }) => truncated && new RegExp(`\\b${alias}\\b`, 'i').test(request.sql))
      .map(({ alias, rowCount }) => `${alias}: first ${formatExportCount(rowCount)} rows only`)
      .join(' · ')
    if (!leftOut) return result
    return { ...result, resultSets: result.resultSets.map((set) => ({ ...set, leftOut })) }
  }

  toSummary(): FederationSessionSummary {
    const { sessionId, name, createdAt, lastUsedAt } = this
    const connectionId = makeFederationConnectionId(sessionId)
    const sources = [...this.sources.values()]
    // A warning disappears from the summary while a source is staged under its alias. The list
    // itself stays, so removing that source brings the warning back.
    const unreached = this.unreached.filter(({ alias }) => !isAliasTaken(alias, sources))
    return { sessionId, connectionId, name, createdAt, lastUsedAt, sources, unreached }
  }

  async addSource({ source: spec, alias, rowBudget }: FederationSourceRequest): Promise<StagedSource> {
    // Nothing waits between this count and the entry in `awaited`, so two calls at once can't get
    // the same alias or the last place. With a limit of 12, 11 staged sources and one being
    // fetched leave no room.
    const taken = [...this.sources.values(), ...this.awaited]
    if (taken.length >= MAX_SOURCES_PER_SESSION) {
      throw new Error(
        `Maximum of ${MAX_SOURCES_PER_SESSION} staged sources per session reached. Remove a source before adding another.`,
      )
    }
    const name = trimmed(alias) || nameOfSource(spec) || 'saved_query'
    const request = { spec, alias: buildUniqueAlias(name, taken), rowBudget: clampRowBudget(rowBudget) }
    this.awaited.add(request)
    try {
      const fetched = await fetchSource(this.lookup, request)
      // Only the load takes a turn; a slow upstream server doesn't keep others from the database
      // meanwhile.
      return await this.database.takeTurn(() => this.load(randomUUID(), request, fetched))
    } finally {
      // Frees the place after a failure. After a success the source is already in `sources`, so
      // its alias was not free for a moment.
      this.awaited.delete(request)
    }
  }

  async refreshSource(sourceId: string): Promise<StagedSource> {
    // The staged source itself serves as the spec. Alias and budget stay, so the refresh replaces
    // the same table under the same limit.
    const spec = this.getSource(sourceId)
    const request = { spec, alias: spec.alias, rowBudget: spec.rowBudget }
    const fetched = await fetchSource(this.lookup, request)
    // The source may have been removed meanwhile, and must not come back.
    return this.database.takeTurn(() => this.load(this.getSource(sourceId).id, request, fetched))
  }

  removeSource(sourceId: string): Promise<void> {
    return this.database.takeTurn(async () => {
      // Looked up within the turn, because an earlier turn may have removed it.
      const { alias } = this.getSource(sourceId)
      await this.database.connection.run(`DROP TABLE IF EXISTS ${quoteIdent(alias, 'duckdb')}`)
      // After the drop, so that a source whose table could not be dropped stays listed.
      this.sources.delete(sourceId)
    })
  }

  close(): Promise<void> {
    return this.database.close()
  }

  /** The engine would propose another table in place of one that could not be staged. */
  private explainError(error: string): string {
    // If the missing table is one that the opening could not stage, the reason for that is shown.
    // Other errors pass unchanged.
    const missing = findMissingTable(error)
    return this.unreached.find(({ alias }) => sameName(missing, alias))?.error ?? error
  }

  private getSource(sourceId: string): StagedSource {
    const source = this.sources.get(sourceId)
    if (!source) throw new Error(`Staged source "${sourceId}" was not found in this federation session.`)
    return source
  }

  /** Where totals meet, the engine cuts decimals unless all have as many: cents will do until a column needs more. */
  private async evenDecimals(): Promise<void> {
    const { connection } = this.database
    // Finds nothing as long as no column has six decimals. Otherwise it lists the two-decimal
    // columns of all tables, including those loaded earlier.
    const shorter = await connection.runAndReadAll(
      `SELECT table_name, column_name FROM duckdb_columns() WHERE data_type = 'DECIMAL(22,2)'
       AND EXISTS (FROM duckdb_columns() WHERE data_type LIKE 'DECIMAL(%,6)')`,
    )
    for (const names of shorter.getRows()) {
      const [table, column] = names.map((name) => quoteIdent(String(name), 'duckdb'))
      // Both types leave 20 digits before the point (22 − 2 and 26 − 6), so each value still fits.
      await connection.run(`ALTER TABLE ${table} ALTER ${column} TYPE DECIMAL(26,6)`)
    }
  }

  /** In a transaction, so that a refresh that fails leaves the old rows. */
  private async load(
    id: string,
    { alias, rowBudget }: FetchRequest,
    { origin, columns, keyNames, rows }: FetchedSource,
  ): Promise<StagedSource> {
    const { connection } = this.database
    // Callers must hold a turn: on this shared connection, a statement from elsewhere would end up
    // inside the transaction and be undone with it.
    await connection.run('BEGIN')
    try {
      const names = columns.map(({ name }) => name)
      const table = await loadRowsIntoDuckDbTable(connection, alias, names, rows, { sourceColumns: columns })
      // Before the commit, so that a failure here also takes back the new rows and any column
      // already widened.
      await this.evenDecimals()
      await connection.run('COMMIT')
      // The origin is spread first, so the id, alias and counts set here win over anything it
      // carries.
      const source = {
        ...origin,
        id,
        alias,
        rowBudget,
        rowCount: table.rowCount,
        columnCount: table.columns.length,
        loadedAt: new Date().toISOString(),
        columns: table.columns.map((column) => {
          // Compared in lower case on both sides: a catalog key `ID` marks a staged column `Id`.
          // Columns outside the key are taken as nullable.
          const isPrimaryKey = keyNames.includes(column.name.toLowerCase())
          return { ...column, isPrimaryKey, nullable: !isPrimaryKey }
        }),
      }
      // Under an existing id this replaces the record and keeps its position, so a refresh doesn't
      // reorder the sources.
      this.sources.set(id, source)
      return source
    } catch (error) {
      // A commit that failed has rolled back already.
      await connection.run('ROLLBACK').catch(() => {})
      throw error
    }
  }
}
