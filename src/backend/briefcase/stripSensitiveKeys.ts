/*
 * Copies nested data without functions, symbols or entries with barred names. `strip` walks down
 * recursively and answers undefined for what must go, and the level above then removes it.
 */
import { wordsOf } from '@/shared/wordsOf'

const DISALLOWED_SENSITIVE_KEYS = wordsOf(`
  password passwd pwd host hostname port sql resolvedsql sqlsnapshot connectionid
  filepath username user token secret apikey accesstoken refreshtoken privatekey passphrase sshpassword
  sshprivatekey sshhost sshusername connectionstring dsn savedqueryid`)

const DISALLOWED_KEYS = new Set([...DISALLOWED_SENSITIVE_KEYS, '__proto__', 'constructor', 'prototype'])

const MAX_DEPTH = 25

/**
 * Compares whole names: ` SQL ` is barred, `hosts` isn't.
 */
export const isDisallowedKey = (key: string): boolean => DISALLOWED_KEYS.has(key.trim().toLowerCase())

const strip = (value: unknown, depth: number): unknown => {
  if (typeof value === 'function' || typeof value === 'symbol') return undefined
  if (typeof value !== 'object' || value === null) return value
  // Plain values have returned by now, so a number at level 25 stays while an object there goes.
  // The limit also ends circular references.
  if (depth >= MAX_DEPTH) return undefined
  // A date has no entries of its own and would otherwise end up as `{}`.
  if (value instanceof Date) return value.toISOString()
  if (Array.isArray(value))
    return value.map((item) => strip(item, depth + 1)).filter((item) => item !== undefined)
  return Object.fromEntries(
    Object.entries(value)
      .filter(([key]) => !isDisallowedKey(key))
      .map(([key, member]) => [key, strip(member, depth + 1)])
      .filter(([, member]) => member !== undefined),
  )
}

/** A copy as plain data, without any entry whose name suggests a connection, a secret or SQL. */
export function stripSensitiveKeysDeep<Block>(block: Block): Block
export function stripSensitiveKeysDeep(block: unknown): unknown {
  return strip(block, 0)
}
