/*
 * Checks, with faked timers, when a press of the interrupt key asks to quit, ends at once or is
 * ignored as an echo.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createInterrupt } from './interrupt'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

test.each([
  ['one press', [0], ['quit']],
  ['one press that npm has passed on', [0, 20], ['quit']],
  ['a second press', [0, 20, 1500], ['quit', 'end']],
  ['a press long after the user chose to stay', [0, 60_000], ['quit', 'quit']],
])('%s', (_name, times, expected) => {
  const done: string[] = []
  const interrupt = createInterrupt(
    () => done.push('quit'),
    () => done.push('end'),
  )
  let now = 0
  for (const time of times) {
    // Times count from the start, so [0, 20, 1500] advances the clock by 0, 20 and 1480.
    vi.advanceTimersByTime(time - now)
    now = time
    interrupt()
  }
  expect(done).toEqual(expected)
})
