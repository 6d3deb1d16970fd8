/*
 * Checks how the quick stats round their numbers, and what the user is told after copying one.
 */
import { expect, test, vi } from 'vitest'
import { toastTexts } from '@/frontend/state/testing/testWorkbench'
import { copyText } from '@/frontend/ui/clipboard/copyText'
import { copyStat, formatStatNumber } from './QuickStats'

vi.mock('@/frontend/ui/clipboard/copyText')

test.each([
  [1234.5678, 1234.57],
  [0.1 + 0.2, 0.3],
  [0.123456, 0.1235],
  [999.99999, 1000],
  [0.000012345, 0],
])('%d is shown as %d', (value, shown) => {
  // The expected number is formatted in the machine's own locale, so the test doesn't depend on
  // its separators. Nine digits are allowed because the default of three would turn 0.1235 into
  // 0.124.
  expect(formatStatNumber(value)).toBe(shown.toLocaleString(undefined, { maximumFractionDigits: 9 }))
})

test.each([
  [true, 'Copied Sum: 12'],
  [false, 'Failed to copy Sum'],
])('when the clipboard answers %s, the user reads "%s"', async (isCopied, told) => {
  vi.mocked(copyText).mockResolvedValue(isCopied)
  await copyStat('Sum', '12')
  expect(toastTexts()).toEqual([told])
})
