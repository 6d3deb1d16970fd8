import { parentPort, workerData } from 'node:worker_threads'
import { analyzeSqlSafety } from '@/providers/safety/analyzeSqlSafety'

/** Runs as a thread of its own, beside the program: see `sqlCheckHandlers.ts`. */
const [sql, dialect]: Parameters<typeof analyzeSqlSafety> = workerData
parentPort?.postMessage(analyzeSqlSafety(sql, dialect))
