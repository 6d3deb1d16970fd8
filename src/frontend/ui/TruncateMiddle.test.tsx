/*
 * Checks which ending of a name survives shortening, by rendering to static markup and reading the
 * drawn pieces.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { TruncateMiddle } from './TruncateMiddle'

/** What the short form draws after the ellipsis. */
const endOf = (name: string) => {
  const drawn = renderToStaticMarkup(<TruncateMiddle>{name}</TruncateMiddle>).matchAll(/data-text="([^"]*)"/g)
  // The first three pieces belong to the head, the rest to the tail.
  return Array.from(drawn, ([, text]) => text)
    .slice(3)
    .join('')
}

// The last name has 34 letters and no word start: a third is 11, limited to 10.
test.each([
  ['Monthly Margin & Return Health', 'Health'],
  ['ZozorUD Root-Cause & Geo Vuzuveru', 'Vuzuveru'],
  ['Regional Reorganizations', 'Reorganizations'],
  ['Cohort Report (2024)', '(2024)'],
  ['orders_archive_2023', '2023'],
  ['vw_MaintenanceSpendDrivers', 'Drivers'],
  ['Donaudampfschifffahrtsgesellschaft', 'sellschaft'],
])('"%s" keeps "%s" at its end', (name, end) => {
  expect(endOf(name)).toBe(end)
})
