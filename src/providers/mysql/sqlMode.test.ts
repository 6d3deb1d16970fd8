/*
 * Runs the rewriting of ANSI-quoted SQL over one string literal of eleven million characters.
 */
import { expect, test } from 'vitest'
import { writeInUsualMode } from './sqlMode'

test('a text of megabytes is no obstacle', () => {
  const text = `'${String.raw`it\'s "so" `.repeat(1_000_000)}'`
  // Compared here and not by `toBe`, so a failure doesn't print megabytes of text.
  expect(writeInUsualMode(`SELECT ${text} AS "a"`, 'ANSI_QUOTES') === `SELECT ${text} AS \`a\``).toBe(true)
})
