import { basename, extname } from 'node:path'
import { tryConnection } from '@/providers/common/tryConnection'
import { CopiedFileProvider } from '@/providers/duckdb/copiedFileProvider'
import { copyTables } from '@/providers/duckdb/copyTables'
import type { MemoryDatabase } from '@/providers/duckdb/memoryDatabase'
import type { CopiedTable } from '@/providers/duckdb/sourceTable'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { countOf } from '@/shared/counts'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import { copyCsv } from './csv/copyCsv'

/** For a connection that is opened only to see whether that works. */
const createTemporaryProfile = (type: 'csv' | 'excel', filePath: string, name: string): ConnectionProfile => {
  const now = new Date()
  return {
    id: `__test_${now.getTime()}`,
    name: name || basename(filePath),
    type,
    environment: 'local',
    filePath,
    readOnly: true,
    hasStoredPassword: false,
    createdAt: now.toISOString(),
    updatedAt: now.toISOString(),
  }
}

const FILE_EXTENSIONS = { csv: ['csv', 'tsv'], excel: ['xlsx', 'xlsm'] }

/** The types of a CSV file's columns were decided with all that the file shows. */
const markTexts = (result: QueryResult): QueryResult => ({
  ...result,
  resultSets: result.resultSets.map((resultSet) => ({
    ...resultSet,
    columns: resultSet.columns.map((column) =>
      column.dataType === 'VARCHAR' ? { ...column, isText: true } : column,
    ),
  })),
})

export class LocalFilesProvider extends CopiedFileProvider {
  protected readonly label = 'Local file'

  constructor(readonly type: 'csv' | 'excel') {
    super(FILE_EXTENSIONS[type], {
      pathRequired: `${type.toUpperCase()} connection requires a filePath.`,
      notFound: 'File not found',
    })
  }

  /** Loads the whole file, exactly as a connect does. */
  async testConnection({ filePath = '', name }: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const path = filePath.trim()
    if (!path) {
      return { ok: false, latencyMs: 0, error: `A ${this.type.toUpperCase()} file path is required.` }
    }
    const profile = createTemporaryProfile(this.type, path, name)
    const open = async () => {
      await this.connect(profile)
      return { close: () => this.disconnect(profile.id) }
    }
    return tryConnection(open, async () => {
      const { length } = (await this.getCatalog(profile.id)).tables
      return `DuckDB Local Engine (${countOf(length, 'table')})`
    })
  }

  override async executeQuery(request: QueryRequest): Promise<QueryResult> {
    const result = await super.executeQuery(request)
    return this.type === 'csv' ? markTexts(result) : result
  }

  override async readQuery(request: ReadRequest): Promise<QueryResult> {
    const result = await super.readQuery(request)
    return this.type === 'csv' ? markTexts(result) : result
  }

  protected copyFile(path: string, database: MemoryDatabase): Promise<CopiedTable[]> {
    const isText = this.type === 'csv' || /^\.[ct]sv$/i.test(extname(path))
    return isText ? copyCsv(path, database) : copyTables('excel', path, database)
  }
}
