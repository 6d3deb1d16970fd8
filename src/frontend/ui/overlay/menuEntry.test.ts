/*
 * Checks on one mixed list which separators shownEntries keeps.
 */
import { expect, test } from 'vitest'
import { type MenuEntries, shownEntries } from './menuEntry'

const separator = { kind: 'separator' } as const

test('separators stay only between entries', () => {
  const copy = { label: 'Copy', onSelect: () => {} }
  const drop = { label: 'Drop', onSelect: () => {} }
  const heading = { kind: 'heading', label: 'Orders' } as const
  const entries: MenuEntries = [
    heading,
    separator,
    copy,
    separator,
    false,
    separator,
    undefined,
    drop,
    false,
    separator,
  ]
  // Once the left-out entries are gone, two separators stand between Copy and Drop, and the second
  // one stays.
  expect(shownEntries(entries)).toEqual([heading, copy, separator, drop])
})
