import { type ChildProcess, spawn } from 'node:child_process'
import { Duplex } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'
import type { DevtoolsCommands, DevtoolsEvent } from './devtoolsProtocol'
import { explainStartFailure } from './startFailure'

/** A running browser. It ends by itself when this process does, because the pipe closes. */
export interface DevtoolsPipe {
  /** `sessionId` names an attached page; without it the command goes to the browser. */
  send<M extends keyof DevtoolsCommands>(
    method: M,
    params: DevtoolsCommands[M]['params'],
    sessionId?: string,
  ): Promise<DevtoolsCommands[M]['result']>
  onEvent(listener: (event: DevtoolsEvent) => void): void
  /** Resolves when the process is gone, whatever the reason. */
  readonly ended: Promise<void>
  /** Ends the browser without asking its pages; resolves when it has ended. */
  end(): Promise<void>
}

interface Reply {
  id: number
  result: unknown
  error?: { message: string }
}

interface PendingCommand {
  resolve(result: unknown): void
  reject(error: Error): void
}

const PRINTED_KEPT = 20_000
const START_TIMEOUT_MS = 30_000
const END_TIMEOUT_MS = 5_000
const LAST_WORDS_MS = 500

export interface RunningBrowser extends DevtoolsPipe {
  /** Such as "Chrome/156.0.8078.159". */
  readonly product: string
}

/** Starts a browser and waits until it answers; fails with one line that says what to do. */
export const startBrowser = async (executable: string, args: string[]): Promise<RunningBrowser> => {
  const browser = spawn(executable, [...args, '--remote-debugging-pipe'], {
    stdio: ['ignore', 'pipe', 'pipe', 'pipe', 'pipe'],
    // In a group of its own, Ctrl+C in the terminal reaches only this program, which then ends in order.
    detached: process.platform !== 'win32',
  })
  let printed = ''
  for (const stream of [browser.stdout, browser.stderr])
    stream?.setEncoding('utf8').on('data', (text: string) => {
      printed = (printed + text).slice(-PRINTED_KEPT)
    })
  let errorCode: string | undefined
  browser.on('error', (error: NodeJS.ErrnoException) => {
    errorCode = error.code
  })
  const printedAll = new Promise<void>((resolve) => browser.on('close', () => resolve()))

  const pipe = connect(browser)
  // Some programs run happily and never answer.
  const timer = setTimeout(() => {
    errorCode = 'it did not answer'
    browser.kill('SIGKILL')
  }, START_TIMEOUT_MS)
  try {
    const { product } = await pipe.send('Browser.getVersion', {})
    return { ...pipe, product }
  } catch {
    await pipe.end()
    await Promise.race([printedAll, sleep(LAST_WORDS_MS)])
    throw new Error(explainStartFailure(executable, errorCode, printed))
  } finally {
    clearTimeout(timer)
  }
}

const connect = (browser: ChildProcess): DevtoolsPipe => {
  const [, , , input, output] = browser.stdio
  const pending = new Map<number, PendingCommand>()
  const listeners: ((event: DevtoolsEvent) => void)[] = []
  let lastId = 0
  let isOpen = true

  const receive = (text: string) => {
    const message: Reply | DevtoolsEvent = JSON.parse(text)
    if ('method' in message) {
      for (const listener of listeners) listener(message)
      return
    }
    const command = pending.get(message.id)
    pending.delete(message.id)
    if (message.error) command?.reject(new Error(message.error.message))
    else command?.resolve(message.result)
  }

  const close = () => {
    isOpen = false
    for (const command of pending.values()) command.reject(new Error('The browser has ended.'))
    pending.clear()
  }

  const ended = new Promise<void>((resolve) => {
    browser.on('exit', () => resolve())
    // A program that could not be started never exits.
    browser.on('error', () => browser.pid === undefined && resolve())
  })
  ended.then(close)

  if (output instanceof Duplex) {
    let partial = ''
    output.setEncoding('utf8').on('data', (text: string) => {
      const [first = '', ...rest] = text.split('\0')
      partial += first
      for (const next of rest) {
        receive(partial)
        partial = next
      }
    })
    output.on('error', close).on('close', close)
  }
  if (input instanceof Duplex) input.on('error', close)

  const pipe: DevtoolsPipe = {
    send: (method, params, sessionId) =>
      new Promise((resolve, reject) => {
        if (!isOpen || !(input instanceof Duplex)) return reject(new Error('The browser has ended.'))
        const id = ++lastId
        pending.set(id, { resolve, reject })
        input.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
      }),
    onEvent: (listener) => listeners.push(listener),
    ended,
    async end() {
      const timer = setTimeout(() => browser.kill('SIGKILL'), END_TIMEOUT_MS)
      // The pipe may close before the answer comes.
      await pipe.send('Browser.close', {}).catch(() => {})
      await ended
      clearTimeout(timer)
    },
  }
  return pipe
}
