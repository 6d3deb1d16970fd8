/** One JSON message each, over the socket between the window and the back end: as text, or as its UTF-8. */

/** Keyed by position, so that an argument left out arrives as absent and not as null. */
export type WireArguments = Record<number, unknown>

export interface RequestMessage {
  id: number
  channel: string
  args: WireArguments
}

/**
 * `value` is absent when the handler returned nothing. A generator returns a list, whose pieces come before
 * an empty `value`: the page can do other things between two messages, but not within one. So do long lists inside a
 * value, whose places in it hold the text `standIn`.
 */
export type ReplyMessage =
  | { id: number; value?: unknown }
  | { id: number; piece: unknown }
  | { id: number; piece: unknown[]; standIn: string }
  | { id: number; error: string }

export interface EventMessage {
  event: string
  payload?: unknown
}

export type BackEndMessage = ReplyMessage | EventMessage

/** The path of the socket, at the page's own address. */
export const SOCKET_PATH = '/bridge'

/** The name of the page's key: in its storage, and wherever the key is handed over. */
export const PAGE_KEY = 'tessarel-key'
