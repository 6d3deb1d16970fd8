/** One JSON message each, over the socket between the window and the back end: as text, or as its UTF-8. */

/** Keyed by position, so that an argument left out arrives as absent and not as null. */
export type WireArguments = Record<number, unknown>

export interface RequestMessage {
  id: number
  channel: string
  args: WireArguments
  /** The ids of the pieces that have arrived ahead, each as a call of its own. Together they are the first argument. */
  pieces?: number[]
}

/**
 * A binary message is such a piece: its id, in so many bytes with the lowest first, and what it brings. Under the id 0,
 * which no call has, it is a whole message.
 */
export const PIECE_HEAD_BYTES = 4

/**
 * `value` is absent when the handler returned nothing. Long lists inside it come ahead in pieces, and their places in
 * it hold the text `standIn`: the page can do other things between two messages, but not within one.
 */
export type ReplyMessage =
  | { id: number; value?: unknown }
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
