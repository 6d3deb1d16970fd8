import { limitTime } from '@/providers/common/runningQueries'
import { CONNECTION_CLOSED } from '@/providers/common/turns'
import { untilAborted } from '@/providers/common/untilAborted'
import { EngineProcess } from './engineProcess'
import type { TaskAnswer, TaskArguments, TaskName } from './process/tasks'

/** Two, so that the next table still opens while a slow view keeps one reader busy. */
const MOST_READERS = 2

/** Tells a stopped task to start again later. */
const MADE_ROOM = new Error('The reader made room for a statement that writes.')

interface Place {
  engine?: Promise<EngineProcess>
}

/** They read a file beside the user's session, each in a process that can't write and may be ended at any time. */
export class Readers {
  private readonly places: Place[] = Array.from({ length: MOST_READERS }, () => ({}))
  private readonly free = [...this.places]
  private readonly waiting: ((place: Place) => void)[] = []
  private writing: Promise<unknown> = Promise.resolve()
  private isClosed = false

  constructor(private readonly path: string) {}

  async ask<Name extends TaskName>(
    name: Name,
    args: TaskArguments<Name>,
    signal: AbortSignal,
    timeoutMs?: number,
  ): Promise<{ answer: TaskAnswer<Name>; tookMs: number }> {
    const place = this.free.pop() ?? (await this.waitForPlace(signal))
    try {
      for (;;) {
        await untilAborted(this.writing, signal)
        const engine = await this.openEngine(place)
        try {
          const began = performance.now()
          const answer = await engine.ask(name, args, { signal: limitTime(signal, timeoutMs) })
          return { answer, tookMs: performance.now() - began }
        } catch (error) {
          if (error !== MADE_ROOM) throw error
        }
      }
    } finally {
      const next = this.waiting.shift()
      if (next) next(place)
      else this.free.push(place)
    }
  }

  /** Starts a reader early, so that the first table needn't wait for its process. */
  start(): void {
    const place = this.free.at(-1)
    // The first read tries again, and reports the error.
    if (place) this.openEngine(place).catch(() => {})
  }

  /** Releases the file until the user's statement has ended. Interrupted reads then start again. */
  async makeRoom(writing: Promise<unknown>): Promise<void> {
    this.writing = writing
    await this.endEngines((engine) => (engine.isBusy ? engine.kill(MADE_ROOM) : undefined))
  }

  async close(): Promise<void> {
    this.isClosed = true
    await this.endEngines((engine) => engine.kill(new Error(CONNECTION_CLOSED)))
  }

  private waitForPlace(signal: AbortSignal): Promise<Place> {
    return new Promise((resolve, reject) => {
      this.waiting.push(resolve)
      signal.addEventListener('abort', () => {
        const index = this.waiting.indexOf(resolve)
        if (index >= 0) this.waiting.splice(index, 1)
        reject(signal.reason)
      })
    })
  }

  /** Calls that come while the engine opens get the same one. */
  private openEngine(place: Place): Promise<EngineProcess> {
    place.engine = this.reopen(place.engine)
    return place.engine
  }

  private async reopen(engine: Place['engine']): Promise<EngineProcess> {
    const opened = await engine?.catch(() => undefined)
    if (this.isClosed) throw new Error(CONNECTION_CLOSED)
    return opened?.isOpen ? opened : EngineProcess.open(this.path, true)
  }

  private async endEngines(end: (engine: EngineProcess) => Promise<void> | undefined): Promise<void> {
    const ending = this.places.map(async ({ engine }) => {
      const opened = await engine?.catch(() => undefined)
      if (opened) await end(opened)
    })
    await Promise.all(ending)
  }
}
