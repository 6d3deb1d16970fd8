import { parentPort } from 'node:worker_threads'
import { watchUnreadableFiles } from '@/backend/stores/jsonFile'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { isWritten } from '@/shared/writtenJson'
import { exportWorksheet } from './exportWorksheet'
import { measurePortable, toPortable } from './portableWorkbook'
import { readWritten } from './readWritten'
import { WorksheetStore } from './worksheetStore'
import type { ThreadReply, ThreadTask } from './worksheetThread'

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

/** Runs as a thread of its own, beside the program: see `worksheetThread`. */
const tasks = new WorksheetTasks()
const reply = (message: ThreadReply) => {
  const value = 'value' in message ? message.value : undefined
  parentPort?.postMessage(message, isWritten(value) ? value.map(({ buffer }) => buffer) : [])
}
watchUnreadableFiles((unreadable) => reply({ unreadable }))
tasks.tidyUp()
parentPort?.on('message', async ({ id, name, args }: ThreadTask) => {
  try {
    const given = args.map((arg) => (isWritten(arg) ? readWritten(arg) : arg))
    reply({ id, value: await Reflect.apply(tasks[name], tasks, given) })
  } catch (error) {
    reply({ id, error: extractErrorMessage(error) })
  }
})
