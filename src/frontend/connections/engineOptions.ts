/*
 * Lists the database engines and file types a connection can have, with their labels and defaults,
 * and looks them up by type or by file name. Each entry is a server or a file engine, told apart
 * by `category`.
 */
import {
  type DataSourceType,
  DEFAULT_PORTS,
  type FileBasedDataSourceType,
} from '@/shared/data/dataSourceType'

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
  /**
   * Narrows the inherited type, so that `inferFileType` can promise a file source.
   */
  type: FileBasedDataSourceType
  fileHint: string
}

export type EngineOption = ServerEngine | FileEngine

const server = (type: keyof typeof DEFAULT_PORTS, label: string, defaultUser: string): ServerEngine => ({
  category: 'server',
  type,
  label,
  defaultPort: DEFAULT_PORTS[type],
  defaultUser,
})

const file = (type: FileBasedDataSourceType, label: string, fileHint: string): FileEngine => ({
  category: 'file',
  type,
  label,
  fileHint,
})

/** What the connection dialog offers, in its order. */
const ENGINES: Record<DataSourceType, EngineOption> = {
  sqlserver: server('sqlserver', 'SQL Server', 'sa'),
  postgres: server('postgres', 'PostgreSQL', 'postgres'),
  mysql: server('mysql', 'MySQL / MariaDB', 'root'),
  oracle: server('oracle', 'Oracle Database', 'system'),
  sqlite: file('sqlite', 'SQLite', '.db, .sqlite, .sqlite3'),
  excel: file('excel', 'Excel (.xlsx)', '.xlsx, .xlsm'),
  csv: file('csv', 'CSV File', '.csv, .tsv'),
  access: file('access', 'MS Access', '.accdb, .mdb (Read-only)'),
}

/**
 * Keeps the order in which the keys of `ENGINES` are written, so moving an entry there moves it
 * here.
 */
export const ENGINE_OPTIONS: readonly EngineOption[] = Object.values(ENGINES)

/** The source that reads a data file of this name. */
export const inferFileType = (fileName: string): FileBasedDataSourceType | undefined => {
  // Takes the last ending in lower case: 'Report.XLSX' gives '.xlsx' and so 'excel'.
  const ending = /\.\w+$/.exec(fileName.trim().toLowerCase())?.[0] ?? ''
  const engines = ENGINE_OPTIONS.filter((engine) => engine.category === 'file')
  // The hint is data as well as text: rewording it changes which files are recognised.
  // '(Read-only)' does no harm, as an ending begins with a dot.
  return engines.find(({ fileHint }) => fileHint.split(/[ ,]+/).includes(ending))?.type
}

/** A newer version may have stored a type that is unknown here. */
export const engineOf = (type: DataSourceType): EngineOption => ENGINES[type] ?? ENGINES.sqlserver
