import { limitTime } from '@/providers/common/runningQueries'
import { CONNECTION_CLOSED } from '@/providers/common/turns'
import { untilAborted } from '@/providers/common/untilAborted'
import { EngineProcess } from './engineProcess'
import type { TaskAnswer, TaskArguments, TaskName } from './process/tasks'

/** A slow view keeps one of them busy, and the next table opens with the other. */
const MOST_READERS = 2

/** For a task that begins anew afterwards. */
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

  /** The first table then needn't wait for a process to start. */
  start(): void {
    const place = this.free.at(-1)
    // Whoever reads first tries again, and hears what is wrong.
    if (place) this.openEngine(place).catch(() => {})
  }

  /** Lets go of the file until the user's statement has ended. What was being read is read again then. */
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

  /** Whoever comes while it opens gets the same one. */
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
