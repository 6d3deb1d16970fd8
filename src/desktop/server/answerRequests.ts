import { setImmediate as nextTurn } from 'node:timers/promises'
import type { RawData, WebSocket } from 'ws'
import {
  PIECE_HEAD_BYTES,
  type ReplyMessage,
  type RequestMessage,
  type WireArguments,
} from '@/bridge/protocol'
import { extractErrorMessage } from '@/shared/errorMessage'
import { isRecord } from '@/shared/isRecord'
import { writeJson } from '@/shared/writtenJson'
import { runFor } from './askingClient'
import type { PageClient } from './pageClient'

export type RequestHandler = (channel: string, args: WireArguments, client: PageClient) => Promise<unknown>

const MALFORMED_MESSAGE = 1008

/** Every request of this page is answered on its own, in whatever order the handler finishes. */
export const answerRequests = (socket: WebSocket, client: PageClient, onRequest: RequestHandler): void => {
  const pieces = new Map<number, Uint8Array>()
  socket.on('message', async (data, isBinary) => {
    if (!client.isOpen) return
    if (isBinary && Buffer.isBuffer(data) && data.length > PIECE_HEAD_BYTES) {
      const id = data.readUInt32LE()
      data = data.subarray(PIECE_HEAD_BYTES)
      if (id > 0) {
        // A copy has its memory for itself, and can be handed on to a thread.
        pieces.set(id, Uint8Array.from(data))
        return reply(socket, { id })
      }
    }
    const request = parseRequest(data)
    if (!request) return socket.close(MALFORMED_MESSAGE, 'malformed message')
    const { id, channel, args, pieces: pieceIds } = request
    if (pieceIds) args[0] = pieceIds.map((pieceId) => takeFrom(pieces, pieceId))
    try {
      const value = await runFor({ client, requestId: id }, () => onRequest(channel, args, client))
      if (client.isOpen) await replyInPieces(socket, id, value)
    } catch (error) {
      reply(socket, { id, error: extractErrorMessage(error) })
    }
  })
}

const takeFrom = <Key, Value>(map: Map<Key, Value>, key: Key): Value | undefined => {
  const value = map.get(key)
  map.delete(key)
  return value
}

const parseRequest = (data: RawData): RequestMessage | null => {
  try {
    const message: unknown = JSON.parse(String(data))
    return isRequest(message) ? message : null
  } catch {
    return null
  }
}

const isRequest = (message: unknown): message is RequestMessage =>
  isRecord(message) &&
  Number.isSafeInteger(message.id) &&
  typeof message.channel === 'string' &&
  isRecord(message.args) &&
  (message.pieces === undefined || Array.isArray(message.pieces))

const reply = (socket: WebSocket, message: ReplyMessage): void => socket.send(JSON.stringify(message))

/** Resolves when the piece has left. */
const sendPiece = (socket: WebSocket, id: number, standIn: string, piece: string | Uint8Array) => {
  const parts = [`{"id":${id},"standIn":${JSON.stringify(standIn)},"piece":`, piece, '}']
  const message = Buffer.concat(parts.map((part) => Buffer.from(part)))
  return new Promise<unknown>((resolve) => socket.send(message, { binary: false }, resolve))
}

/**
 * Other requests are answered between two pieces of a long result. The page reads slower than this writes, so each
 * piece waits until the one before has left: what is queued here would hold up every other reply.
 */
const replyInPieces = async (socket: WebSocket, id: number, value: unknown): Promise<void> => {
  try {
    const { json, lists } = writeJson({ id, value } satisfies ReplyMessage)
    for (const [standIn, list] of lists) {
      // An empty list has no pieces, and has its place too.
      await sendPiece(socket, id, standIn, '[]')
      for (const piece of list) {
        if (socket.readyState !== socket.OPEN) return
        await sendPiece(socket, id, standIn, piece)
        await nextTurn()
      }
    }
    socket.send(json)
  } catch (error) {
    // The longest text that the engine can hold is 512 MB.
    if (error instanceof RangeError) throw new Error('The result is too large to show. Ask for fewer rows.')
    throw error
  }
}
