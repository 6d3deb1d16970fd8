import type { DataSourceType } from '@/shared/data/dataSourceType'

interface Engine {
  type: DataSourceType
  label: string
}

export interface ServerEngine extends Engine {
  category: 'server'
  defaultPort: number
  defaultUser: string
}

export interface FileEngine extends Engine {
  category: 'file'
  fileHint: string
}

export type EngineOption = ServerEngine | FileEngine

const server = (type: DataSourceType, label: string, defaultPort: number, defaultUser: string) =>
  ({ category: 'server', type, label, defaultPort, defaultUser }) as const satisfies ServerEngine

const file = (type: DataSourceType, label: string, fileHint: string) =>
  ({ category: 'file', type, label, fileHint }) as const satisfies FileEngine

const SQL_SERVER = server('sqlserver', 'SQL Server', 1433, 'sa')

/** What the connection dialog offers, in its order. */
export const ENGINE_OPTIONS: readonly EngineOption[] = [
  SQL_SERVER,
  server('postgres', 'PostgreSQL', 5432, 'postgres'),
  server('mysql', 'MySQL / MariaDB', 3306, 'root'),
  server('oracle', 'Oracle Database', 1521, 'system'),
  file('sqlite', 'SQLite', '.db, .sqlite, .sqlite3'),
  file('excel', 'Excel (.xlsx)', '.xlsx, .xlsm'),
  file('csv', 'CSV File', '.csv, .tsv'),
  file('access', 'MS Access', '.accdb, .mdb (Read-only)'),
]

/** The engine that the file's ending speaks for, whichever was chosen. */
export const typeOfFile = (path: string, chosen: DataSourceType): DataSourceType => {
  const ending = /\.\w+$/.exec(path.trim().toLowerCase())?.[0] ?? ''
  const opensFile = (engine: EngineOption) =>
    engine.category === 'file' && engine.fileHint.split(/[ ,]+/).includes(ending)
  return ENGINE_OPTIONS.find(opensFile)?.type ?? chosen
}

export const engineOf = (type: DataSourceType): EngineOption =>
  ENGINE_OPTIONS.find((engine) => engine.type === type) ?? SQL_SERVER
