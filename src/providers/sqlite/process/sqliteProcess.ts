import { Worker } from 'node:worker_threads'
import type { SqliteDatabase } from '@/providers/sqlite/engine'
import { readErrorCode } from '@/shared/errorCode'
import { DatabaseFile } from './databaseFile'
import { explainSqliteError } from './explainSqliteError'
import { openDatabase } from './openDatabase'
import type { EngineReply, EngineRequest, EngineTask, OpenRequest } from './protocol'
import { readSettings } from './readSettings'
import { createTasks } from './tasks'

/** One open database in a process of its own: nothing else can end a statement of this engine. */

const send = (reply: EngineReply): void => {
  process.send?.(reply)
}

const describeFailure = (error: unknown, readOnly: boolean) => ({
  error: explainSqliteError(error, readOnly),
  code: readErrorCode(error),
})

const serve = (database: SqliteDatabase, file: DatabaseFile): void => {
  let stopReason: string | undefined
  let unlock = () => {}
  const retryUnlocked = async <T>(run: () => T | Promise<T>): Promise<T> => {
    try {
      return await run()
    } catch (error) {
      if (database.readonly || !readErrorCode(error).startsWith('SQLITE_BUSY')) throw error
      await new Promise<void>((resolve) => {
        unlock = resolve
        send('locked')
      })
      return run()
    }
  }
  const tasks = createTasks(database, {
    throwIfStopped: () => {
      if (stopReason !== undefined) throw new Error(stopReason)
    },
    prepare: async (sql) => {
      const statement = await retryUnlocked(() => database.prepare<unknown[], never>(sql))
      file.requireForChange(statement)
      return statement
    },
    retryUnlocked,
  })
  const runTask = async ({ name, args }: EngineTask) => {
    try {
      file.forgetOldPages()
      return { value: await Reflect.apply(tasks[name], tasks, args) }
    } catch (error) {
      return describeFailure(error, database.readonly)
    }
  }

  process.on('message', async (request: EngineRequest) => {
    if (request === 'unlocked') return unlock()
    stopReason = 'stop' in request ? request.stop : undefined
    if ('stop' in request) return
    const outcome = await runTask(request)
    // As a SELECT this would need the file, which another program may have locked.
    const databases = database.pragma('database_list')
    const hasOwnTables = Array.isArray(databases) && databases.length > 1
    const settings = readSettings(database)
    const state = { isInTransaction: database.inTransaction, hasOwnTables, settings }
    send({ ...outcome, state })
  })
}

/**
 * While a statement runs, this process can't notice that the program is gone. A thread watches the program,
 * and then ends this process.
 */
const WATCH_PROGRAM = `
const { workerData: program } = require('node:worker_threads')
setInterval(() => {
  try {
    process.kill(program, 0)
    if (process.ppid === program) return
  } catch {}
  process.kill(process.pid, 'SIGKILL')
}, 1000)`

const program = process.ppid
let file: DatabaseFile | undefined

process.once('message', ({ path, readOnly, settings }: OpenRequest) => {
  try {
    const database = openDatabase(path, readOnly)
    for (const setting of settings) database.pragma(setting)
    file = new DatabaseFile(database, path)
    serve(database, file)
    send('open')
    new Worker(WATCH_PROGRAM, { eval: true, workerData: program }).unref()
  } catch (error) {
    send(describeFailure(error, readOnly))
    process.disconnect()
  }
})
process.once('disconnect', () => {
  try {
    file?.close()
  } finally {
    // An exit would wait for the thread.
    process.kill(process.pid, 'SIGKILL')
  }
})
// Ctrl+C reaches every process of the terminal, and the program may still ask about unsaved work.
for (const signal of ['SIGINT', 'SIGHUP']) process.on(signal, () => {})
