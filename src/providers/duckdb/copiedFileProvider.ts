import { existsSync } from 'node:fs'
import { stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { buildCreateTableDdl } from '@/providers/common/createTableDdl'
import type { DataSourceProvider, OpenConnection } from '@/providers/dataSourceProvider'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { type MemoryDatabase, openMemoryDatabase, shutOffFiles } from './memoryDatabase'
import { QueryLine } from './queryLine'
import { MAIN_SCHEMA, readTable } from './readCatalog'
import { requireReadableFile } from './requireReadableFile'

interface DuckDbActiveConnection extends OpenConnection, MemoryDatabase {
  /** The tables that were copied from the file, in their order. */
  tableNames: readonly string[]
  queries: QueryLine
}

/** What a source calls itself and says when its file can't be used. */
interface FileTexts {
  /** In front of the id of a connection that isn't open. */
  connection: string
  pathRequired: string
  notFound: string
}

/** Copies a whole file into a database in memory and answers everything from there. The file is never written. */
export abstract class CopiedFileProvider implements DataSourceProvider {
  abstract readonly type: DataSourceType
  readonly capabilities: ProviderCapabilities
  readonly connections = new Map<string, DuckDbActiveConnection>()

  constructor(
    fileExtensions: string[],
    private readonly texts: FileTexts,
  ) {
    this.capabilities = {
      supportsSchemas: false,
      supportsViews: false,
      supportsStoredProcedures: false,
      supportsFunctions: false,
      supportsTriggers: false,
      supportsMultiResultSets: false,
      supportsTransactions: false,
      supportsCancel: true,
      supportsExplain: true,
      isReadOnly: true,
      isFileBased: true,
      fileExtensions,
      dialect: 'duckdb',
    }
  }

  abstract testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult>

  /** Answers the names of the tables that it made. */
  protected abstract copyFile(path: string, database: MemoryDatabase): Promise<string[]>

  protected explainError(error: unknown): unknown {
    return error
  }

  async connect(profile: ConnectionProfile): Promise<void> {
    await this.disconnect(profile.id)
    const path = profile.filePath?.trim()
    if (!path) throw new Error(this.texts.pathRequired)
    if (!existsSync(path)) throw new Error(`${this.texts.notFound}: ${path}`)
    const database = await openMemoryDatabase()
    try {
      await requireReadableFile(path)
      const tableNames = await this.copyFile(path, database)
      await shutOffFiles(database)
      this.connections.set(profile.id, { profile, tableNames, queries: new QueryLine(database), ...database })
    } catch (error) {
      await database.close()
      throw this.explainError(error)
    }
  }

  async disconnect(connectionId: string): Promise<void> {
    const connection = this.connections.get(connectionId)
    this.connections.delete(connectionId)
    await connection?.close().catch(() => {})
  }

  /** What is changed here ends with the connection in any case. */
  hasOpenTransaction(): boolean {
    return false
  }

  getActive(connectionId: string): DuckDbActiveConnection {
    const connection = this.connections.get(connectionId)
    if (!connection) throw new Error(`${this.texts.connection} "${connectionId}" is not connected.`)
    return connection
  }

  async getCatalog(connectionId: string): Promise<SchemaCatalog> {
    const { profile, tableNames, connection, takeTurn } = this.getActive(connectionId)
    const path = profile.filePath?.trim() ?? ''
    const size = await stat(path).then(
      (file) => file.size,
      () => undefined,
    )
    const tables = await takeTurn(async () => {
      const read: CatalogTable[] = []
      for (const name of tableNames) read.push(await readTable(connection, name, size))
      return read
    })
    return {
      connectionId,
      databaseName: basename(path) || profile.name,
      dialect: 'duckdb',
      schemas: [MAIN_SCHEMA],
      tables,
      views: [],
      procedures: [],
      functions: [],
      triggers: [],
      refreshedAt: new Date().toISOString(),
    }
  }

  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const { tables } = await this.getCatalog(connectionId)
    const table = tables.find(({ name }) => name === tableName)
    if (!table) return `-- Table ${schema}.${tableName} not found`
    return table.ddl ?? buildCreateTableDdl(schema, tableName, table.columns, [], 'duckdb')
  }

  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    return this.getActive(request.connectionId).queries.run(request)
  }

  readQuery(request: QueryRequest): Promise<QueryResult> {
    return this.executeQuery(request)
  }

  async cancelQuery(connectionId: string, queryId: string): Promise<boolean> {
    return this.connections.get(connectionId)?.queries.cancel(queryId) ?? false
  }
}
