import { parentPort, workerData } from 'node:worker_threads'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { sqlChecks, type Verdicts } from './sqlChecks'

/** Runs as a thread of its own, beside the program: see `sqlCheckHandlers.ts`. */
const [name, sql, dialect]: [keyof Verdicts, string, SqlDialect] = workerData
parentPort?.postMessage(sqlChecks[name](sql, dialect))
