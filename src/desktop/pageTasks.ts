/*
 * Each task gets a number and waits in `open` until `answer` settles it by that number. `drop`
 * ends the tasks of a closed page through the same path, so their promises don't wait forever.
 */
import type { PageTasks } from '@/bridge/shell'
import { askingRequest } from './server/askingClient'
import type { PageClient } from './server/pageClient'

interface OpenTask {
  client: PageClient
  resolve(answer: unknown): void
  reject(error: Error): void
}

/** Hands tasks to the page: to the one whose request is being answered, else to the newest. */
export class PageTaskList {
  private lastId = 0
  private readonly open = new Map<number, OpenTask>()

  constructor(private readonly clients: ReadonlySet<PageClient>) {}

  give<K extends keyof PageTasks>(
    kind: K,
    given: Parameters<PageTasks[K]>[0],
  ): Promise<ReturnType<PageTasks[K]>> {
    const asking = askingRequest()
    const newest = { client: [...this.clients].at(-1), requestId: undefined }
    // A set keeps the order of insertion, so its last client is the newest. An asking page that
    // has closed is passed over for it, and its request id is left out too.
    const { client, requestId } = asking?.client.isOpen ? asking : newest
    if (!client) return Promise.reject(new Error('There is no window to show this in.'))
    const id = ++this.lastId
    return new Promise((resolve, reject) => {
      this.open.set(id, { client, resolve, reject })
      client.send('shell:task', { id, task: { kind, given }, requestId })
    })
  }

  answer(id: number, answer: { value?: unknown } | { error: string }): void {
    const task = this.open.get(id)
    // Removed whatever the answer is, so a second answer to the same id finds no task and does
    // nothing.
    this.open.delete(id)
    if ('error' in answer) task?.reject(new Error(answer.error))
    else task?.resolve(answer.value)
  }

  /** A page that has gone answers nothing any more. */
  drop(client: PageClient): void {
    for (const [id, task] of this.open) {
      if (task.client === client) this.answer(id, { error: 'The window has closed.' })
    }
  }
}
