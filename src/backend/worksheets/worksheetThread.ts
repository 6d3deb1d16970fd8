import { SHARE_ENV, Worker } from 'node:worker_threads'
import { reportUnreadable } from '@/backend/stores/jsonFile'
import { isWritten, type Written } from '@/shared/writtenJson'
import type { WorksheetTasks } from './worksheetWorker'

export interface ThreadTask {
  id: number
  name: keyof WorksheetTasks
  args: unknown[]
}

export type ThreadReply =
  { id: number; value: unknown } | { id: number; error: string } | { unreadable: string }

type Asking<Task> = Task extends (...args: infer Args) => infer Result
  ? (...args: { [Index in keyof Args]: Args[Index] | Written<Args[Index]> }) => Promise<Awaited<Result>>
  : never

/** The store as it is seen from here. */
export type RemoteWorksheetStore = { [Name in keyof WorksheetTasks]: Asking<WorksheetTasks[Name]> }

interface Call {
  resolve: (value: unknown) => void
  reject: (error: Error) => void
}

/** The built program, even in tests. It's three folders up, both from the source and from the build. */
const PROGRAM = new URL('../../../dist/backend/worksheetWorker.js', import.meta.url)

/** A large workbook leaves hundreds of megabytes behind, which go with the thread. */
const IDLE_MS = 30_000

const ENDED = 'The worksheets could not be read or written. They may need more memory than there is.'

/**
 * A workbook of 100 MB takes seconds to read, to check or to write. A thread of its own does it, one task after the
 * other, while the program goes on answering.
 */
export class WorksheetThread {
  readonly store = new Proxy({} as RemoteWorksheetStore, {
    get:
      (_, name: ThreadTask['name']) =>
      (...args: unknown[]) =>
        this.ask(name, args),
  })
  private worker: Worker | undefined
  private ending: NodeJS.Timeout | undefined
  private lastId = 0
  private readonly calls = new Map<number, Call>()

  /** Resolves when all that was asked for is done. */
  async finish(): Promise<void> {
    if (this.calls.size > 0) await this.store.list()
  }

  private ask(name: ThreadTask['name'], args: unknown[]): Promise<unknown> {
    clearTimeout(this.ending)
    const id = ++this.lastId
    const reply = new Promise((resolve, reject) => this.calls.set(id, { resolve, reject }))
    this.worker ??= this.start()
    const written = args.filter(isWritten).flat()
    this.worker.postMessage(
      { id, name, args } satisfies ThreadTask,
      written.map(({ buffer }) => buffer),
    )
    return reply
  }

  private start(): Worker {
    const worker = new Worker(PROGRAM, { env: SHARE_ENV })
    worker.unref()
    worker.on('message', (reply: ThreadReply) => this.receive(reply))
    worker.on('error', (error) => console.warn(ENDED, error))
    worker.once('exit', () => {
      if (this.worker !== worker) return
      this.worker = undefined
      for (const { reject } of this.calls.values()) reject(new Error(ENDED))
      this.calls.clear()
    })
    return worker
  }

  private receive(reply: ThreadReply): void {
    if ('unreadable' in reply) return void reportUnreadable(reply.unreadable)
    const call = this.calls.get(reply.id)
    this.calls.delete(reply.id)
    if ('error' in reply) call?.reject(new Error(reply.error))
    else call?.resolve(reply.value)
    if (this.calls.size > 0) return
    this.ending = setTimeout(() => {
      this.worker?.terminate()
      this.worker = undefined
    }, IDLE_MS).unref()
  }
}
