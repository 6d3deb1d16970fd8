/*
 * Checks that `SqlText` keeps every character and limits its elements for long scripts.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { SqlText } from './SqlText'

test('a script of megabytes is shown whole in a few hundred elements, not one for each word', () => {
  const countElements = (sql: string) => {
    const parts = renderToStaticMarkup(<SqlText sql={sql} dialect="sqlite" />).split(/<[^>]+>/)
    expect(parts.join('')).toBe(sql)
    return parts.length
  }
  const line = 'INSERT INTO sales VALUES (1, NULL, 2);\r\n'
  expect(countElements(line)).toBeGreaterThan(5)
  // These 1,000,000 characters exceed the 30,000 that are coloured, so they come as 200 plain
  // parts of 5000.
  expect(countElements(line.repeat(25_000))).toBeLessThan(1000)
})
