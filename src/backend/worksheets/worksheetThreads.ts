import { SHARE_ENV, Worker } from 'node:worker_threads'
import { reportUnreadable } from '@/backend/stores/jsonFile'
import { findBuffers, type Written } from '@/shared/writtenJson'
import { changeList, isListLost, type ListChange } from './worksheetLists'
import { WorksheetStore } from './worksheetStore'
import type { WorksheetTasks } from './worksheetWorker'

export interface ThreadTask {
  name: keyof WorksheetTasks
  args: unknown[]
}

/** A value or an error ends the task. The first value only tells that the thread is ready. */
export type ThreadMessage =
  { value: unknown } | { error: string } | { unreadable: string } | { change: ListChange }

export type Asking<Task> = Task extends (...args: infer Args) => infer Result
  ? (...args: { [Index in keyof Args]: Args[Index] | Written<Args[Index]> }) => Promise<Awaited<Result>>
  : never

/** The store as it is seen from here. */
export type RemoteWorksheetStore = { [Name in keyof WorksheetTasks]: Asking<WorksheetTasks[Name]> }

interface Call extends ThreadTask {
  workbookId: string | undefined
  resolve: (value: unknown) => void
  reject: (error: unknown) => void
}

interface Thread {
  worker: Worker
  isReady: boolean
  call?: Call
  ending?: NodeJS.Timeout
}

/** The built program, even in tests. It's three folders up, both from the source and from the build. */
const PROGRAM = new URL('../../../dist/backend/worksheetWorker.js', import.meta.url)

/** Each may need a gigabyte for a large workbook. */
const MOST_THREADS = 4

/** A large workbook leaves hundreds of megabytes behind, which go with the thread. */
const IDLE_MS = 30_000

const ENDED = 'Your saved work could not be read or written. It may need more memory than there is.'

/** What needs only the lists is done at once, without a thread. */
const isListing = (name: string) => name === 'list' || name === 'listDrafts' || name === 'deleteByConnection'

/** Keeps a promise in the set until it has ended. */
const track = <T>(running: Set<Promise<unknown>>, promise: Promise<T>): Promise<T> => {
  const forget = () => running.delete(promise)
  running.add(promise)
  promise.then(forget, forget)
  return promise
}

/**
 * A workbook of 100 MB takes seconds to read, to check or to write. Threads do it, while the program goes on answering.
 * Only tasks of the same workbook wait for each other.
 */
export class WorksheetThreads {
  readonly store = new Proxy({} as RemoteWorksheetStore, {
    get:
      (_, name: ThreadTask['name']) =>
      (...args: unknown[]) =>
        track(this.requests, this.answer(name, args)),
  })
  private readonly lists = new WorksheetStore()
  private readonly threads = new Set<Thread>()
  private readonly waiting: Call[] = []
  private readonly requests = new Set<Promise<unknown>>()
  private readonly tasks = new Set<Promise<unknown>>()
  private isTidy = false
  private tidying: Promise<void> | undefined

  /** Resolves when all that was asked for is done, also what followed from it. */
  async finish(): Promise<void> {
    while (this.requests.size > 0) await Promise.allSettled(this.requests)
  }

  private async answer(name: ThreadTask['name'], args: unknown[]): Promise<unknown> {
    if (!this.isTidy || (isListing(name) && isListLost())) this.tidying ??= this.tidyUp()
    // Without a pause if there is none to wait for, or the next request could rebuild the lists beside this one.
    while (this.tidying) await this.tidying
    if (!isListing(name)) return this.ask(name, args)
    // A workbook that is being saved for the first time is in no list yet.
    if (name === 'deleteByConnection') await Promise.allSettled(this.tasks)
    return Reflect.apply(this.lists[name], this.lists, args)
  }

  /** Alone: what was asked for before is done, and what comes later waits. */
  private async tidyUp(): Promise<void> {
    await Promise.allSettled(this.tasks)
    await this.ask('tidyUp', []).catch(() => {})
    this.isTidy = true
    this.tidying = undefined
  }

  private ask(name: ThreadTask['name'], args: unknown[]): Promise<unknown> {
    const workbookId = args.find((arg) => typeof arg === 'string')
    const reply = new Promise((resolve, reject) =>
      this.waiting.push({ name, args, workbookId, resolve, reject }),
    )
    this.assign()
    return track(this.tasks, reply)
  }

  /** Gives the first call whose workbook is free to a free thread. */
  private assign(): void {
    const threads = [...this.threads]
    const isTaken = ({ workbookId }: Call) =>
      workbookId !== undefined && threads.some(({ call }) => call?.workbookId === workbookId)
    const call = this.waiting.find((waiting) => !isTaken(waiting))
    if (!call) return
    const thread = threads.find((thread) => thread.isReady && !thread.call)
    if (thread) {
      this.waiting.splice(this.waiting.indexOf(call), 1)
      this.run(thread, call)
      this.assign()
    } else if (threads.length < MOST_THREADS && threads.every(({ call }) => call)) this.start()
  }

  private run(thread: Thread, call: Call): void {
    clearTimeout(thread.ending)
    thread.call = call
    const { name, args } = call
    thread.worker.postMessage({ name, args } satisfies ThreadTask, findBuffers(args))
  }

  private start(): void {
    const worker = new Worker(PROGRAM, { env: SHARE_ENV })
    const thread: Thread = { worker, isReady: false }
    this.threads.add(thread)
    worker.unref()
    worker.on('message', (message: ThreadMessage) => this.receive(thread, message))
    worker.on('error', (error) => console.warn(ENDED, error))
    worker.once('exit', () => {
      if (!this.threads.delete(thread)) return
      const call = thread.call ?? this.waiting.shift()
      call?.reject(new Error(ENDED))
      this.assign()
    })
  }

  private receive(thread: Thread, message: ThreadMessage): void {
    const { call } = thread
    try {
      if ('unreadable' in message) reportUnreadable(message.unreadable)
      else if ('change' in message) {
        // The next request rebuilds a lost list.
        if (!changeList(message.change)) this.isTidy = false
      } else if ('error' in message) throw new Error(message.error)
      else call?.resolve(message.value)
    } catch (error) {
      call?.reject(error)
    }
    if ('value' in message || 'error' in message) this.release(thread)
  }

  private release(thread: Thread): void {
    thread.call = undefined
    thread.isReady = true
    thread.ending = setTimeout(() => {
      this.threads.delete(thread)
      thread.worker.terminate()
    }, IDLE_MS).unref()
    this.assign()
  }
}
