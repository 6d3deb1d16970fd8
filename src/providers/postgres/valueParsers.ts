import { types } from 'pg'
import { toIsoDateTime } from '@/providers/common/toIsoDateTime'

/** NaN and the infinities are no numbers in JSON. */
const toNumber = (text: string): number | string => {
  const number = Number(text)
  return Number.isFinite(number) ? number : text
}

const { BOOL, BYTEA, INT8, INT2, INT4, OID, FLOAT4, FLOAT8, TIMESTAMP, TIMESTAMPTZ } = types.builtins

const parsers = new Map<number, (text: string) => unknown>([
  [BOOL, (text) => text === 't'],
  [BYTEA, types.getTypeParser(BYTEA)],
  [INT2, Number],
  [INT4, Number],
  [INT8, BigInt],
  [OID, Number],
  [FLOAT4, toNumber],
  [FLOAT8, toNumber],
  [TIMESTAMP, (text) => toIsoDateTime(text)],
  [TIMESTAMPTZ, (text) => toIsoDateTime(text)],
])

const keepText = (text: string): string => text

/** A value without an exact equivalent stays the server's own text, which the server also accepts back. */
export const getTypeParser: typeof types.getTypeParser = (typeId) => parsers.get(typeId) ?? keepText
