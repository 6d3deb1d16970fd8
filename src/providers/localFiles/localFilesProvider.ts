import { extname } from 'node:path'
import { tryConnection } from '@/providers/common/tryConnection'
import { CopiedFileProvider } from '@/providers/duckdb/copiedFileProvider'
import { copyTables } from '@/providers/duckdb/copyTables'
import type { MemoryDatabase } from '@/providers/duckdb/memoryDatabase'
import type { CopiedTable } from '@/providers/duckdb/sourceTable'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { countOf } from '@/shared/counts'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import { copyCsv } from './csv/copyCsv'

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
  async testConnection({ filePath = '' }: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const path = filePath.trim()
    if (!path) {
      return { ok: false, latencyMs: 0, error: `A ${this.type.toUpperCase()} file path is required.` }
    }
    return tryConnection(
      () => this.openCopy(path),
      async ({ tables }) => `DuckDB Local Engine (${countOf(tables.length, 'table')})`,
    )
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
