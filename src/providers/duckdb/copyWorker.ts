import { parentPort, workerData } from 'node:worker_threads'
import { DuckDBInstance } from '@duckdb/node-api'
import type { CopyTask } from './copyTables'
import { loadTables } from './loadTables'
import { TABLE_READERS } from './tableReaders'

/** Runs as a thread of its own, beside the program: see `copyTables`. */
const { kind, path, databasePath }: CopyTask = workerData
const readTables = await TABLE_READERS[kind]()
const instance = await DuckDBInstance.create(databasePath)
const connection = await instance.connect()
const tables = await loadTables(connection, readTables(path))
connection.closeSync()
// The file is complete only after this.
instance.closeSync()
parentPort?.postMessage(tables)
