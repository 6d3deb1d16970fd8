/*
 * Runs the summary through its branches, from no result set to a cut result with an unknown total.
 */
import { expect, test } from 'vitest'
import { summarizeRows } from './summarizeRows'

// The commas come from toLocaleString, so these texts need a default locale that groups digits
// that way.
test.each([
  [{}, 'OK'],
  [{ rowCount: 5000, totalRowCount: 12_345, truncated: true }, '5,000 of 12,345 rows'],
  [{ rowCount: 5000, totalRowCount: 12_345 }, '5,000 rows'],
  [{ rowCount: 5000, totalRowCount: 5000, truncated: true }, '5,000 rows'],
  [{ rowCount: 0, loadedCount: 5000, totalRowCount: 12_345, truncated: true }, '0 of 5,000 loaded rows'],
  [{ rowCount: 5000, loadedCount: 5000, totalRowCount: 12_345, truncated: true }, '5,000 of 12,345 rows'],
  [{ rowCount: 5000, truncated: true }, '5,000+ rows'],
])('%j reads "%s"', (rows, text) => {
  expect(summarizeRows(rows)).toBe(text)
})
