/*
 * Turns the parts of a scripted answer into the bytes of the protocol's token stream. Each part
 * becomes one or more tokens, and the caller joins them and closes the answer with END. Column
 * types come from TDS_TYPES, which supplies both the announcement of a column and the writing of
 * its values, so the two agree.
 */
import { longText, shortText, sized, uint8, uint16, uint32, uint64 } from './tdsBytes'
import { TDS_TYPES } from './tdsTypes'

/** What the server's answer to one request consists of. */
export type AnswerPart =
  | { kind: 'rows'; columns: AnswerColumn[]; rows: unknown[][] }
  | { kind: 'change'; count: number }
  | { kind: 'message'; text: string }
  | { kind: 'error'; number: number; text: string; line?: number; procedure?: string }
  /** The server ends the transaction by itself. */
  | { kind: 'rollback' }
  /** Nothing more comes until the client cancels. */
  | { kind: 'silence' }

interface AnswerColumn {
  name: string
  type: keyof typeof TDS_TYPES
  isIdentity?: boolean
}

const NULLABLE = 0x01
const IDENTITY = 0x10

/**
 * Bits of the status in a done token. Parts that end with such a token set MORE, which tells the
 * client to read on; END has no bits set and so finishes the answer.
 */
const MORE = 0x01
const FAILED = 0x02
const COUNTED = 0x10
const CANCELLED = 0x20

const token = (type: number, ...content: Buffer[]): Buffer => Buffer.concat([uint8(type), ...content])

/**
 * For tokens that state their size: the two bytes of length count the content, not the type byte
 * or themselves.
 */
const withLength = (type: number, ...content: Buffer[]): Buffer => {
  const whole = Buffer.concat(content)
  return token(type, uint16(whole.length), whole)
}

const done = (status: number, count = 0): Buffer => token(0xfd, uint16(status), uint16(0), uint64(count))

export const END = done(0)
export const END_OF_CANCELLED = done(CANCELLED)

/**
 * One fixed id serves every transaction. A begin carries it as the new value, a commit or rollback
 * as the old one, and the other side is empty.
 */
const TRANSACTION = uint64(1)
const NONE = Buffer.alloc(0)

/**
 * An empty side still takes its length byte. For a begin the content is 1 + 9 + 1 = 11 bytes,
 * since the id has eight bytes and a length before them.
 */
const changeTransaction = (type: number, begun: Buffer, ended: Buffer): Buffer =>
  withLength(0xe3, uint8(type), sized(begun), sized(ended))

export const TRANSACTION_BEGUN = changeTransaction(8, TRANSACTION, NONE)
export const TRANSACTION_COMMITTED = changeTransaction(9, NONE, TRANSACTION)
export const TRANSACTION_ROLLED_BACK = changeTransaction(10, NONE, TRANSACTION)

export const changeDatabase = (name: string): Buffer =>
  withLength(0xe3, uint8(1), shortText(name), shortText(''))

export const SIGNED_IN = withLength(
  0xad,
  uint8(1),
  Buffer.from([0x74, 0, 0, 4]),
  shortText('Test server'),
  uint32(16),
)

const writeMessage = (
  type: number,
  number: number,
  severity: number,
  text: string,
  procedure = '',
  line = 1,
) =>
  withLength(
    type,
    uint32(number),
    uint8(1),
    uint8(severity),
    longText(text),
    shortText('test'),
    shortText(procedure),
    uint32(line),
  )

/**
 * This token has no total length, just the number of columns, so the client finds its way by the
 * type information. An identity column is announced without the nullable bit.
 */
const writeColumns = (columns: AnswerColumn[]): Buffer =>
  token(
    0x81,
    uint16(columns.length),
    ...columns.flatMap(({ name, type, isIdentity }) => [
      uint32(0),
      uint16(isIdentity ? IDENTITY : NULLABLE),
      TDS_TYPES[type].info,
      shortText(name),
    ]),
  )

export const writePart = (part: AnswerPart): Buffer => {
  switch (part.kind) {
    case 'rows': {
      const { columns, rows } = part
      // Values follow each other in column order with nothing between them. A row shorter than its
      // columns is filled up with nulls.
      const writeRow = (row: unknown[]) =>
        token(0xd1, ...columns.map(({ type }, index) => TDS_TYPES[type].write(row[index] ?? null)))
      return Buffer.concat([writeColumns(columns), ...rows.map(writeRow), done(MORE | COUNTED, rows.length)])
    }
    case 'change':
      return done(MORE | COUNTED, part.count)
    case 'message':
      return writeMessage(0xab, 0, 0, part.text)
    case 'error':
      // The error text alone doesn't end the statement; the done token after it marks the failure
      // and lets further parts follow.
      return Buffer.concat([
        writeMessage(0xaa, part.number, 16, part.text, part.procedure, part.line),
        done(MORE | FAILED),
      ])
    case 'rollback':
      return TRANSACTION_ROLLED_BACK
    // Adds no bytes: the server looks for this kind itself and then holds back the end of the
    // answer.
    case 'silence':
      return NONE
  }
}
