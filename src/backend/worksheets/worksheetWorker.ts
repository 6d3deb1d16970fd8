import { parentPort } from 'node:worker_threads'
import { watchUnreadableFiles } from '@/backend/stores/jsonFile'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { isWritten } from '@/shared/writtenJson'
import { exportWorksheet } from './exportWorksheet'
import { measurePortable, toPortable } from './portableWorkbook'
import { readWritten } from './readWritten'
import { handOnListChanges } from './worksheetLists'
import { WorksheetStore } from './worksheetStore'
import type { ThreadMessage, ThreadTask } from './worksheetThreads'

/** The store, and what else is done with whole workbooks. */
export class WorksheetTasks extends WorksheetStore {
  export = exportWorksheet

  /** The saved one, never its draft. Null when its file can't be read. */
  getPortable(id: string, withSnapshots: boolean): WorkbookDocument | null {
    const saved = this.get(id, false)
    return saved && toPortable(saved, withSnapshots)
  }

  measurePortable(id: string, withSnapshots: boolean): number {
    const workbook = this.getPortable(id, withSnapshots)
    return workbook ? measurePortable(workbook) : 0
  }
}

/** Runs as a thread of its own, beside the program: see `worksheetThreads`. */
const tasks = new WorksheetTasks()
const send = (message: ThreadMessage) => {
  const value = 'value' in message ? message.value : undefined
  parentPort?.postMessage(message, isWritten(value) ? value.map(({ buffer }) => buffer) : [])
}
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
