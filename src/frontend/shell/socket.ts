import {
  type BackEndMessage,
  PAGE_KEY,
  PIECE_HEAD_BYTES,
  type RequestMessage,
  SOCKET_PATH,
} from '@/bridge/protocol'
import { isWritten, putListsBack, type Written } from '@/shared/writtenJson'
import { readPageKey } from './pageKey'

interface Call {
  message: string | Blob
  isSent: boolean
  /** By their stand-ins in the reply. */
  lists: Map<string, unknown[]>
  resolve: (value: unknown) => void
  reject: (error: Error) => void
}

type Listener = (payload: unknown) => void

interface ConnectionChanges {
  /** After an interruption. To the back end this is a page that it has not seen before. */
  onReopen(): void
  /** The back end is gone for good. */
  onLost(): void
}

/** The pauses before each try to reach the back end again, in milliseconds. */
const RETRY_DELAYS = [0, 250, 1000, 2000]

/** To send 5 MB as text halts the page for half a second. A blob is read aside. */
const LONG_MESSAGE = 200_000

const LOST = 'The connection to Tessarel was lost.'

/** The page's one connection to the back end. Requests made while it is down wait for it. */
export class BackEndSocket {
  /** Opened by the first request, so that a module may import this where there is no back end. */
  private socket: WebSocket | null = null
  private lastId = 0
  private failedTries = 0
  private isLost = false
  private readonly calls = new Map<number, Call>()
  private readonly requestIds = new WeakMap<Promise<unknown>, number>()
  private readonly listeners = new Map<string, Set<Listener>>()
  private readonly changes: ConnectionChanges

  constructor(changes: ConnectionChanges) {
    this.changes = changes
  }

  request(channel: string, args: unknown[]): Promise<unknown> {
    const [first, ...others] = args
    if (isWritten(first)) return this.requestInPieces(channel, first, others)
    return this.call((id) => {
      const message = JSON.stringify({ id, channel, args: { ...args } } satisfies RequestMessage)
      return message.length > LONG_MESSAGE ? new Blob([new Uint8Array(PIECE_HEAD_BYTES), message]) : message
    })
  }

  /** Each piece waits until the one before has arrived: what is queued here would hold up every other request. */
  private async requestInPieces(channel: string, written: Written<unknown>, others: unknown[]) {
    const pieces: number[] = []
    for (const piece of written) {
      await this.call((id) => {
        pieces.push(id)
        const head = new DataView(new ArrayBuffer(PIECE_HEAD_BYTES))
        head.setUint32(0, id, true)
        return new Blob([head, piece])
      })
    }
    const args = { ...[undefined, ...others] }
    return this.call((id) => JSON.stringify({ id, channel, args, pieces } satisfies RequestMessage))
  }

  private call(write: (id: number) => Call['message']): Promise<unknown> {
    if (this.isLost) return Promise.reject(new Error(LOST))
    const id = ++this.lastId
    const reply = new Promise((resolve, reject) => {
      const message = write(id)
      this.calls.set(id, { message, isSent: false, lists: new Map(), resolve, reject })
      this.socket ??= this.open()
      this.sendWaiting()
    })
    this.requestIds.set(reply, id)
    return reply
  }

  /** Undefined for a promise that isn't the reply to a request. */
  requestIdOf(reply: Promise<unknown>): number | undefined {
    return this.requestIds.get(reply)
  }

  listen(event: string, listener: Listener): () => void {
    // Wrapped, so that a function registered twice is called twice and removed once.
    const registered: Listener = (payload) => listener(payload)
    const listeners = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, listeners.add(registered))
    return () => {
      listeners.delete(registered)
    }
  }

  private open(): WebSocket {
    const query = new URLSearchParams({ [PAGE_KEY]: readPageKey() })
    const socket = new WebSocket(`ws://${location.host}${SOCKET_PATH}?${query}`)
    socket.onopen = () => {
      if (this.failedTries > 0) this.changes.onReopen()
      this.failedTries = 0
      this.sendWaiting()
    }
    socket.onmessage = ({ data }) => this.receive(JSON.parse(data))
    socket.onclose = () => this.reopen()
    return socket
  }

  private sendWaiting(): void {
    const { socket } = this
    if (socket?.readyState !== WebSocket.OPEN) return
    for (const call of this.calls.values()) {
      if (call.isSent) continue
      socket.send(call.message)
      call.isSent = true
      call.message = ''
    }
  }

  private reopen(): void {
    const delay = RETRY_DELAYS[this.failedTries++]
    this.isLost = delay === undefined
    // What was sent may have been carried out, so it fails and is never sent twice.
    for (const [id, call] of this.calls) {
      if (!call.isSent && !this.isLost) continue
      this.calls.delete(id)
      call.reject(new Error(LOST))
    }
    if (this.isLost) return void this.changes.onLost()
    setTimeout(() => {
      this.socket = this.open()
    }, delay)
  }

  private receive(message: BackEndMessage): void {
    if ('event' in message) {
      for (const listener of [...(this.listeners.get(message.event) ?? [])]) listener(message.payload)
      return
    }
    const call = this.calls.get(message.id)
    if (!call) return
    if ('standIn' in message) {
      const list = call.lists.get(message.standIn) ?? []
      for (const member of message.piece) list.push(member)
      return void call.lists.set(message.standIn, list)
    }
    this.calls.delete(message.id)
    if ('error' in message) call.reject(new Error(message.error))
    else call.resolve(call.lists.size > 0 ? putListsBack(message.value, call.lists) : message.value)
  }
}
