/*
 * Checks the fallback to the local style.
 */
import { expect, test } from 'vitest'
import { getEnvironmentStyle } from './getEnvironmentStyle'

test('a connection without an environment, or with an unknown one, is shown as a local one', () => {
  expect(getEnvironmentStyle().label).toBe('Local')
  // `JSON.parse` returns `any`, which lets an unknown tag past the compiler.
  expect(getEnvironmentStyle(JSON.parse('"test"'))).toBe(getEnvironmentStyle('local'))
})
