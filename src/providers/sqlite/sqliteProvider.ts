import { existsSync, realpathSync, statSync } from 'node:fs'
import { basename } from 'node:path'
import { answerQuery } from '@/providers/common/answerQuery'
import { tryConnection } from '@/providers/common/tryConnection'
import { Turns } from '@/providers/common/turns'
import type { DataSourceProvider, RowEditor } from '@/providers/dataSourceProvider'
import { createServerValueEditor } from '@/providers/rowEdits/serverValues'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqliteActiveConnection } from './activeConnection'
import { countRows } from './countRows'
import { explainSqliteError } from './explainSqliteError'
import { translateInfinities } from './infinities'
import { IN_MEMORY, openDatabase } from './openDatabase'
import { MAIN_SCHEMA, readCatalogObjects } from './readCatalog'
import { runSql } from './runSql'
import { createSqliteRowDriver } from './sqliteRowDriver'

const isMissing = (path: string): boolean => path !== IN_MEMORY && !existsSync(path)

const isSameFile = (a: string, b: string): boolean =>
  existsSync(a) && existsSync(b) && realpathSync(a) === realpathSync(b)

export class SqliteProvider implements DataSourceProvider {
  readonly type = 'sqlite'
  readonly capabilities: ProviderCapabilities = {
    supportsSchemas: false,
    supportsViews: true,
    supportsStoredProcedures: false,
    supportsFunctions: false,
    supportsTriggers: true,
    supportsMultiResultSets: false,
    supportsTransactions: true,
    supportsCancel: false,
    supportsExplain: true,
    isReadOnly: false,
    isFileBased: true,
    fileExtensions: ['sqlite', 'sqlite3', 'db', 'db3'],
    dialect: 'sqlite',
  }
  readonly connections = new Map<string, SqliteActiveConnection>()
  readonly rowEditor: RowEditor = createServerValueEditor(
    createSqliteRowDriver((id) => this.getActive(id)),
    translateInfinities((id) => this.getActive(id)),
  )

  async testConnection({
    filePath = '',
    readOnly = false,
  }: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const path = filePath.trim()
    if (!path) return { ok: false, latencyMs: 0, error: 'SQLite database file path is required.' }
    const open = async () => {
      if (isMissing(path)) throw new Error(`SQLite file not found: ${path}`)
      return openDatabase(path, readOnly)
    }
    return tryConnection(open, async (database) => {
      const version = database.prepare<[], string>('SELECT sqlite_version()').pluck().get()
      return `SQLite ${version}`
    })
  }

  async connect(profile: ConnectionProfile): Promise<void> {
    await this.disconnect(profile.id)
    const path = profile.filePath?.trim()
    if (!path) throw new Error('SQLite connection requires a filePath.')
    if (isMissing(path)) throw new Error(`SQLite database file does not exist: ${path}`)
    const db = openDatabase(path, profile.readOnly ?? false)
    // A reader locks the file against a writer, whose waiting would keep the reader from going on.
    const neighbour = [...this.connections.values()].find((other) => isSameFile(other.path, path))
    this.connections.set(profile.id, { profile, path, db, turns: new Turns(neighbour?.turns) })
  }

  async disconnect(connectionId: string): Promise<void> {
    const connection = this.connections.get(connectionId)
    if (!connection) return
    this.connections.delete(connectionId)
    await connection.turns.close()
    connection.db.close()
    connection.counting?.stop()
    // Afterwards nothing of ours holds the file: it can be replaced or deleted.
    await connection.counting?.counts
  }

  hasOpenTransaction(connectionId: string): boolean {
    return this.connections.get(connectionId)?.db.inTransaction ?? false
  }

  getActive(connectionId: string): SqliteActiveConnection {
    const connection = this.connections.get(connectionId)
    if (!connection) throw new Error(`SQLite connection "${connectionId}" is not connected.`)
    return connection
  }

  async getCatalog(connectionId: string): Promise<SchemaCatalog> {
    const connection = this.getActive(connectionId)
    const { profile, path, db } = connection
    const { tables, views, triggers } = await readCatalogObjects(db)
    const storageSizeBytes = statSync(path, { throwIfNoEntry: false })?.size
    const counts = await countRows(connection, storageSizeBytes, { tables, views })

    const addCount = (table: CatalogTable): CatalogTable => ({
      ...table,
      rowCountEstimate: counts.get(table.name),
    })
    return {
      connectionId,
      databaseName: profile.database || basename(path),
      dialect: 'sqlite',
      schemas: [MAIN_SCHEMA],
      tables: tables.map((table) => ({ ...addCount(table), storageSizeBytes })),
      views: views.map(addCount),
      procedures: [],
      functions: [],
      triggers,
      refreshedAt: new Date().toISOString(),
    }
  }

  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const sql = this.getActive(connectionId)
      .db.prepare<[string], string>(
        "SELECT sql FROM sqlite_master WHERE name = ? AND type IN ('table', 'view')",
      )
      .pluck()
      .get(tableName)
    return sql ? `${sql};` : `-- Object ${schema}.${tableName} not found`
  }

  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    return answerQuery(request, 'sqlite', async () => {
      const sql = request.sql.trim()
      if (!sql) return { resultSets: [] }
      try {
        return await connection.turns.take(() => runSql(connection, sql, request))
      } catch (error) {
        return { resultSets: [], error: explainSqliteError(error, connection.db.readonly).message }
      }
    })
  }

  readQuery(request: QueryRequest): Promise<QueryResult> {
    return this.executeQuery(request)
  }
}
