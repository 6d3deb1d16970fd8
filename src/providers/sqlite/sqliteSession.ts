import { limitTime, type Run } from '@/providers/common/runningQueries'
import { SOME_MAY_LAST } from '@/providers/common/scriptProgress'
import { splitScript } from '@/providers/common/splitScript'
import { ROLLED_BACK } from '@/providers/common/transactionText'
import { CONNECTION_CLOSED, Turns } from '@/providers/common/turns'
import { untilAborted } from '@/providers/common/untilAborted'
import type { QueryRequest } from '@/shared/data/queryRequest'
import { extractErrorMessage } from '@/shared/errorMessage'
import { EngineProcess } from './engineProcess'
import type { WrittenOutput } from './process/protocol'
import type { TaskAnswer, TaskArguments, TaskName } from './process/tasks'

export const IN_MEMORY = ':memory:'

const TABLES_GONE = 'Temporary tables and attached files are gone.'

const addLines = (error: unknown, lines: string[]): Error =>
  new Error([extractErrorMessage(error), ...lines].join('\n'), { cause: error })

/** What the user types and edits: one after the other, in one session of the engine. */
export class SqliteSession {
  /** The work that has its turn. */
  running?: Promise<void>
  /** The running statement waits until others release the file. */
  isLocked = false
  private readonly turns = new Turns()
  private engine?: EngineProcess
  /** The running statement can't be stopped, and nobody wants its result any more. */
  private isRunningInVain = false
  /** When temporary tables went with the engine. A table of the file may have the same name as one of them. */
  private lostTablesAt?: number

  constructor(
    private readonly path: string,
    private readonly readOnly: boolean,
    private readonly makeRoom: () => Promise<void>,
  ) {}

  /** What is lost with the session. */
  get holdsMore(): boolean {
    return this.path === IN_MEMORY || this.isInTransaction || this.own !== undefined
  }

  /** What only this session has, as its results tell it. */
  get own(): string | undefined {
    return this.engine?.state.hasOwnTables ? 'temporary tables or attached files' : undefined
  }

  get isInTransaction(): boolean {
    return this.engine?.state.isInTransaction ?? false
  }

  async open(): Promise<EngineProcess> {
    if (this.engine?.isOpen) return this.engine
    const makeRoom = async () => {
      this.isLocked = true
      await this.makeRoom()
      this.isLocked = false
    }
    this.engine = await EngineProcess.open(this.path, this.readOnly, makeRoom, this.engine?.state.settings)
    return this.engine
  }

  /** Lends the engine for one or several tasks, between which nothing else runs. */
  use<T>(work: (engine: EngineProcess) => Promise<T>, signal?: AbortSignal): Promise<T> {
    return this.turns.take(() => {
      const result = this.useNow(work)
      const end = () => {
        this.running = undefined
        this.isRunningInVain = false
      }
      this.running = result.then(end, end)
      return result
    }, signal)
  }

  /** Runs what the user typed. A cancelled statement that can't be stopped ends with the engine's process. */
  async run(request: QueryRequest, run: Run): Promise<WrittenOutput> {
    const { signal } = run
    const askedAt = performance.now()
    const runNow = async (engine: EngineProcess) => {
      this.requireNothingLost(askedAt)
      run.begin()
      try {
        return await engine.ask('runSql', [request], { signal: limitTime(signal, request.timeoutMs) })
      } catch (error) {
        const isUnclear =
          !engine.isOpen && !this.isInTransaction && splitScript(request.sql, 'sqlite').length > 1
        throw isUnclear ? addLines(error, [SOME_MAY_LAST]) : error
      }
    }
    try {
      return await this.use(runNow, signal)
    } catch (error) {
      if (!signal.aborted || !this.isRunningInVain || !this.engine) throw error
      // Without this, the session would be blocked until the statement ends.
      const loss = this.noteLoss()
      await this.engine.kill(signal.reason)
      throw addLines(error, loss)
    }
  }

  /** For the program's own reads, which never end the session: one that can't be stopped runs on, ignored. */
  read<Name extends TaskName>(
    name: Name,
    args: TaskArguments<Name>,
    signal: AbortSignal,
  ): Promise<TaskAnswer<Name>> {
    let isReading = false
    const read = async (engine: EngineProcess): Promise<TaskAnswer<Name>> => {
      isReading = true
      try {
        return await engine.ask(name, args, { signal, keepsProcess: true })
      } finally {
        isReading = false
      }
    }
    signal.addEventListener('abort', () => {
      if (isReading) this.isRunningInVain = true
    })
    return untilAborted(this.use(read, signal), signal)
  }

  async close(): Promise<void> {
    const closed = this.turns.close()
    await this.engine?.close()
    await closed
    await this.engine?.close()
  }

  private async useNow<T>(work: (engine: EngineProcess) => Promise<T>): Promise<T> {
    const engine = await this.open()
    try {
      if (this.turns.isClosed) throw new Error(CONNECTION_CLOSED)
      return await work(engine)
    } catch (error) {
      if (engine.isOpen || this.turns.isClosed) throw error
      const loss = this.noteLoss()
      // Opening the file again also undoes half-finished changes.
      await this.open().catch(() => {})
      throw addLines(error, loss)
    }
  }

  /** Refuses the user's next statement, once, and those that were waiting. */
  private requireNothingLost(askedAt: number): void {
    if (this.lostTablesAt === undefined) return
    if (askedAt > this.lostTablesAt) this.lostTablesAt = undefined
    throw new Error(`${TABLES_GONE} This statement was not run.`)
  }

  /** To be called when the engine's process ends, for what is lost with it. */
  private noteLoss(): string[] {
    if (this.path === IN_MEMORY) return ['The database in memory is empty again.']
    const { isInTransaction, hasOwnTables } = this.engine?.state ?? {}
    if (hasOwnTables) this.lostTablesAt = performance.now()
    return [...(isInTransaction ? [ROLLED_BACK] : []), ...(hasOwnTables ? [TABLES_GONE] : [])]
  }
}
