import { parentPort } from 'node:worker_threads'
import { readProject } from '@/backend/projects/read/readProject'
import { writeProject } from '@/backend/projects/save/writeProject'
import { watchUnreadableFiles } from '@/backend/stores/jsonFile'
import { extractErrorMessage } from '@/shared/errorMessage'
import { findBuffers, isWritten } from '@/shared/writtenJson'
import { exportWorksheet } from './exportWorksheet'
import { measurePortable, toPortable } from './portableWorkbook'
import { readWritten } from './readWritten'
import { type SealedWorkbook, seal } from './sealedWorkbook'
import { handOnListChanges } from './worksheetLists'
import { WorksheetStore } from './worksheetStore'
import type { ThreadMessage, ThreadTask } from './worksheetThreads'

/** The store, and what else is done with whole workbooks. */
export class WorksheetTasks extends WorksheetStore {
  export = exportWorksheet
  writeProject = writeProject
  readProject = readProject

  /** The saved one, never its draft. Null when its file can't be read. */
  getPortable(id: string, withSnapshots: boolean): SealedWorkbook | null {
    const saved = this.get(id, false)
    return saved && seal(toPortable(saved, withSnapshots))
  }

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
    const given = args.map((arg) => (isWritten(arg) ? readWritten(arg) : arg))
    send({ value: await Reflect.apply(tasks[name], tasks, given) })
  } catch (error) {
    send({ error: extractErrorMessage(error) })
  }
})
send({ value: 'ready' })
