import type { ChildProcess } from 'node:child_process'
import { CONNECTION_CLOSED } from '@/providers/common/turns'
import { untilAborted } from '@/providers/common/untilAborted'
import { extractErrorMessage } from '@/shared/errorMessage'
import { takeEngineProgram } from './enginePrograms'
import type { EngineFailure, EngineReply, EngineRequest, EngineState, OpenRequest } from './process/protocol'
import type { TaskAnswer, TaskArguments, TaskName } from './process/tasks'

/** A statement that returns rows stops within this time. If one doesn't, its process is ended. */
const STOPPING_MS = 200

/** The engine may have to tidy up the file. */
const CLOSING_MS = 1000

interface AskOptions {
  /** Ends the task. The signal's reason is the error to report. */
  signal?: AbortSignal
  /** Lets a task that can't be stopped run to its end, instead of ending the process. */
  keepsProcess?: boolean
}

export class SqliteError extends Error {
  readonly code: string

  constructor({ error, code }: EngineFailure) {
    super(error)
    this.code = code
  }
}

/** One open database in a process of its own, which can be ended whatever it does. */
export class EngineProcess {
  state: EngineState
  isBusy = false
  private readonly life = new AbortController()
  private readonly exited: Promise<void>

  private constructor(
    private readonly child: ChildProcess,
    private readonly makeRoom: () => Promise<void>,
    settings: string[],
  ) {
    this.state = { isInTransaction: false, hasOwnTables: false, settings }
    this.exited = new Promise((resolve) => {
      const end = () => {
        this.life.abort(new Error('The SQLite engine ended unexpectedly. It may have run out of memory.'))
        resolve()
      }
      child.once('exit', end)
      child.on('error', end)
    })
  }

  /** `makeRoom` is called when a writing statement finds the file locked. It is then tried again. */
  static async open(
    path: string,
    readOnly: boolean,
    makeRoom = async () => {},
    settings: string[] = [],
  ): Promise<EngineProcess> {
    const engine = new EngineProcess(takeEngineProgram(), makeRoom, settings)
    engine.send({ path, readOnly, settings })
    const reply = await engine.receive()
    if (typeof reply === 'object' && 'error' in reply) throw new SqliteError(reply)
    return engine
  }

  get isOpen(): boolean {
    return !this.life.signal.aborted
  }

  /** One task at a time. */
  async ask<Name extends TaskName>(
    name: Name,
    args: TaskArguments<Name>,
    { signal, keepsProcess = false }: AskOptions = {},
  ): Promise<TaskAnswer<Name>> {
    let killing: NodeJS.Timeout | undefined
    const stop = () => {
      this.send({ stop: extractErrorMessage(signal?.reason) })
      if (!keepsProcess) killing = setTimeout(() => this.kill(signal?.reason), STOPPING_MS)
    }
    signal?.throwIfAborted()
    signal?.addEventListener('abort', stop)
    this.isBusy = true
    try {
      this.send({ name, args })
      return await this.receiveValue<TaskAnswer<Name>>()
    } finally {
      this.isBusy = false
      signal?.removeEventListener('abort', stop)
      clearTimeout(killing)
    }
  }

  /** Ends the process, which also frees the file. Whoever waits for an answer gets the reason. */
  kill(reason: Error): Promise<void> {
    this.life.abort(reason)
    this.child.kill('SIGKILL')
    return this.exited
  }

  async close(): Promise<void> {
    const reason = new Error(CONNECTION_CLOSED)
    if (this.isBusy || !this.child.connected) return this.kill(reason)
    this.life.abort(reason)
    this.child.disconnect()
    const killing = setTimeout(() => this.child.kill('SIGKILL'), CLOSING_MS)
    await this.exited
    clearTimeout(killing)
  }

  private send(request: OpenRequest | EngineRequest): void {
    if (this.child.connected) this.child.send(request)
  }

  private async receiveValue<Value>(): Promise<Value> {
    const reply = await this.receive<Value>()
    if (typeof reply === 'string') {
      await untilAborted(this.makeRoom(), this.life.signal)
      this.send('unlocked')
      return this.receiveValue()
    }
    if (reply.state) this.state = reply.state
    if ('error' in reply) throw new SqliteError(reply)
    return reply.value
  }

  private receive<Value>(): Promise<EngineReply<Value>> {
    const { signal } = this.life
    return new Promise((resolve, reject) => {
      const fail = () => reject(signal.reason)
      if (signal.aborted) return fail()
      signal.addEventListener('abort', fail)
      this.child.once('message', (reply: EngineReply<Value>) => {
        signal.removeEventListener('abort', fail)
        resolve(reply)
      })
    })
  }
}
