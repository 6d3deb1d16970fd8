/*
 * Carries out workbook tasks on a worker thread and posts the results back. The listener takes a
 * task's name and arguments, calls that member on one shared `WorksheetTasks` object, and answers
 * with a value or an error. That object inherits the store's methods and adds work on exports,
 * projects and imports. List changes and unreadable files are reported over the same port as
 * messages that don't end a task. The parent hands out no task until the last statement has sent
 * its first value.
 */
import { parentPort } from 'node:worker_threads'
import { InsightStore } from '@/backend/insights/insightStore'
import { measurePortable } from '@/backend/projects/format/measurePortable'
import { inspectProjectFile } from '@/backend/projects/import/inspectProject'
import { createImportPlanner } from '@/backend/projects/import/planImport'
import { readProject } from '@/backend/projects/read/readProject'
import { writeProject } from '@/backend/projects/save/writeProject'
import { SavedQueryStore } from '@/backend/queries/savedQueryStore'
import { callStore } from '@/backend/stores/itemStoreAccess'
import { watchUnreadableFiles } from '@/backend/stores/jsonFile'
import { extractErrorMessage } from '@/shared/errorMessage'
import { findBuffers } from '@/shared/writtenJson'
import { exportWorksheet } from './exportWorksheet'
import { toPortable } from './portableWorkbook'
import { readIfWritten } from './readWritten'
import { type SealedWorkbook, seal } from './sealedWorkbook'
import { handOnListChanges } from './worksheetLists'
import { WorksheetStore } from './worksheetStore'
import type { ThreadMessage, ThreadTask } from './worksheetThreads'

export interface ItemStores {
  savedQueries: SavedQueryStore
  insights: InsightStore
}

/** The store, and what else is done with whole workbooks, projects and lists. */
export class WorksheetTasks extends WorksheetStore {
  export = exportWorksheet
  writeProject = writeProject
  inspectProject = inspectProjectFile
  readProject = readProject
  /**
   * `items` is initialised after this field, which works because the callback reads it only when
   * it is called.
   */
  planImport = createImportPlanner((collection, id) =>
    collection === 'worksheets' ? this.get(id, false) : this.items[collection].get(id),
  )
  private readonly items: ItemStores = { savedQueries: new SavedQueryStore(), insights: new InsightStore() }

  /** See `itemStoreAccess`. */
  callItemStore(name: keyof ItemStores, method: string, ...args: unknown[]): unknown {
    return callStore(this.items[name], method, args)
  }

  /** The saved one, never its draft. Null when its file can't be read. */
  getPortable(id: string, withSnapshots: boolean): SealedWorkbook | null {
    const saved = this.get(id, false)
    return saved && seal(toPortable(saved, withSnapshots))
  }

  /**
   * Measures the same portable form that `getPortable` seals, and gives 0 where that one gives
   * null.
   */
  measurePortable(id: string, withSnapshots: boolean): number {
    const saved = this.get(id, false)
    return saved ? measurePortable(toPortable(saved, withSnapshots)) : 0
  }
}

/** Runs as a thread of its own, beside the program: see `worksheetThreads`. */
const tasks = new WorksheetTasks()
const send = (message: ThreadMessage) => parentPort?.postMessage(message, findBuffers(message))
watchUnreadableFiles((unreadable) => send({ unreadable }))
handOnListChanges((change) => send({ change }))
parentPort?.on('message', async ({ name, args }: ThreadTask) => {
  try {
    // Awaiting inside the `try` sends a rejected promise to the `catch` too, as well as a result
    // that can't be posted. The parent keeps the thread reserved until a value or an error
    // arrives.
    send({ value: await Reflect.apply(tasks[name], tasks, args.map(readIfWritten)) })
  } catch (error) {
    send({ error: extractErrorMessage(error) })
  }
})
// Comes last, when the listener and both reporters are in place. No call is attached to the thread
// yet, so the parent only marks it as free.
send({ value: 'ready' })
