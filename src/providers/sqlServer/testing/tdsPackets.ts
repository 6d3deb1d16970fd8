/*
 * Cuts messages into packets and puts arriving packets together again. Both directions rely on the
 * eight-byte header, which holds the type, the status bits and the packet's length.
 */
import type { Duplex } from 'node:stream'

const HEADER_BYTES = 8
const LARGEST_PACKET = 4096
const LAST_PACKET = 1
const RESET = 8

/** Types of messages. */
export const BATCH = 1
export const CALL = 3
export const RESPONSE = 4
export const CANCEL = 6
export const SIGN_IN = 16
export const GREETING = 18

/** A message in packets, each with its type, whether it is the last one, and its length. */
export const packMessage = (content: Buffer, type = RESPONSE, isWhole = true): Buffer => {
  const packets: Buffer[] = []
  const room = LARGEST_PACKET - HEADER_BYTES
  // The test for 0 lets an empty message have one packet, made of its header alone. With 4088
  // bytes of room, 5000 bytes become packets of 4096 and 920 bytes, and the second is marked as
  // the last.
  for (let start = 0; start === 0 || start < content.length; start += room) {
    const part = content.subarray(start, start + room)
    const header = Buffer.alloc(HEADER_BYTES)
    header.writeUInt8(type, 0)
    header.writeUInt8(isWhole && start + room >= content.length ? LAST_PACKET : 0, 1)
    // The length includes the header and is big-endian, unlike the numbers in the content.
    header.writeUInt16BE(part.length + HEADER_BYTES, 2)
    packets.push(header, part)
  }
  return Buffer.concat(packets)
}

/** Gives each whole message that arrives; the returned function stops that. */
export const readMessages = (
  stream: Duplex,
  onMessage: (type: number, content: Buffer, isReset: boolean) => void,
): (() => void) => {
  let received = Buffer.alloc(0)
  let parts: Buffer[] = []
  let isReset = false
  const read = (bytes: Buffer) => {
    received = Buffer.concat([received, bytes])
    // A chunk may hold part of a packet or several, so the rest stays in received until its length
    // is reached.
    while (received.length >= HEADER_BYTES && received.length >= received.readUInt16BE(2)) {
      const type = received.readUInt8(0)
      const status = received.readUInt8(1)
      parts.push(received.subarray(HEADER_BYTES, received.readUInt16BE(2)))
      received = received.subarray(received.readUInt16BE(2))
      // A reset mark on any packet counts for the whole message.
      isReset ||= (status & RESET) !== 0
      if (!(status & LAST_PACKET)) continue
      const content = Buffer.concat(parts)
      const wasReset = isReset
      parts = []
      isReset = false
      onMessage(type, content, wasReset)
    }
  }
  stream.on('data', read)
  return () => stream.off('data', read)
}
