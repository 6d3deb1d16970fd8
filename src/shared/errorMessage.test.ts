/*
 * Checks the text drawn from errors, strings and other thrown values.
 */
import { expect, test } from 'vitest'
import { extractErrorMessage } from './errorMessage'

/**
 * JSON.stringify throws on a cycle but returns undefined for undefined, so the two last cases
 * reach the fallback by different ways.
 */
const cyclic: Record<string, unknown> = {}
cyclic.self = cyclic

test.each([
  [new Error('no such table'), 'no such table'],
  [
    new AggregateError([new Error('refused ::1'), new Error('refused 127.0.0.1')]),
    'refused ::1; refused 127.0.0.1',
  ],
  ['a text', 'a text'],
  [{ code: 5 }, '{"code":5}'],
  [cyclic, 'Unknown error'],
  [undefined, 'Unknown error'],
])('%o says %s', (error, message) => {
  expect(extractErrorMessage(error)).toBe(message)
})
