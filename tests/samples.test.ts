/*
 * Exercises the Sample Library dialog: finding a card, launching a company, resetting another, and
 * leaving the dialog and returning. openLibrary opens the dialog and hands back locators and
 * readers bound to it, so both tests start from a library in which no sample is created yet.
 * Search text and filters are expected to outlast closing.
 */
import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openWindow } = shareWindow()

const openLibrary = async () => {
  const page = await openWindow()
  await page.getByRole('button', { name: 'Browse All 15 Industry Samples' }).click()
  const library = page.getByRole('dialog', { name: 'Sample Library' })
  await library.getByText('Created: 0/16').waitFor()
  return {
    page,
    library,
    search: library.getByRole('searchbox'),
    card: (name: string) => library.getByRole('article', { name }),
    // Reads the cards at once without waiting, so the list must already be settled when this is
    // called.
    listNames: () => library.getByRole('article').evaluateAll((cards) => cards.map((card) => card.ariaLabel)),
    reopen: async () => {
      await library.waitFor({ state: 'detached' })
      await page.getByRole('button', { name: 'Browse All 15 Industry Samples' }).click()
    },
  }
}

test('the library is searched and filtered, and opens again as it was left', async () => {
  const { page, library, search, listNames, reopen } = await openLibrary()
  expect((await listNames()).slice(0, 3)).toEqual(['ZozorUD (Sample)', 'RetailPulse', 'CloudScale SaaS'])

  // Typed without a click, so the search field must have the focus on opening. Capitals and spare
  // spaces must do no harm.
  await page.keyboard.type(' BOOKINGS  hotel')
  expect(await listNames()).toEqual(['HarborStay Hospitality'])
  await library.getByRole('tab', { name: 'Commerce' }).click()
  await library.getByRole('button', { name: 'Reset Filters' }).click()
  expect(await listNames()).toHaveLength(16)

  await library.getByRole('tab', { name: 'Digital & Telecom' }).click()
  await library.getByRole('button', { name: 'SHEET', exact: true }).click()
  // The slash moves the focus to the search field and is not typed into it, as the value after
  // reopening shows.
  await page.keyboard.type('/wizard')
  await page.mouse.click(5, 400)
  await reopen()
  expect(await search.inputValue()).toBe('wizard')
  expect(await listNames()).toEqual(['HarborStay Hospitality'])
})

test('a company is launched, and resetting another leaves it the active one', async () => {
  const { page, library, search, card } = await openLibrary()
  // Opened without going through the library, so that there is a second created sample to reset.
  await page.evaluate(() => window.workbench.samples.open('saas-subscriptions'))
  await card('RetailPulse').getByRole('button', { name: 'Launch' }).click()
  await page.getByText('Opened RetailPulse').waitFor()
  await page
    .getByRole('button', { name: /^RetailPulse/ })
    .first()
    .click()
  await page.getByText('Browse Sample Library…').click()

  const other = card('CloudScale SaaS')
  await other.getByRole('button', { name: 'Reset' }).click()
  await other
    .getByText(
      'Your changes to its own queries, charts and worksheets are lost, as are tables and rows you added.',
    )
    .waitFor()
  await other.getByRole('button', { name: 'Reset Sample' }).click()
  await other.getByRole('alert').waitFor({ state: 'detached' })
  await other.getByText('Created', { exact: true }).waitFor()
  // Still one active company after the reset: one card, not two, offers the way back.
  expect(await library.getByRole('button', { name: 'Return to Workspace' }).count()).toBe(1)

  // The focus is back on "Reset". Escape then takes back one thing at a time.
  await page.keyboard.press('Enter')
  await other.getByRole('alert').waitFor()
  await search.fill('saas')
  // The first Escape takes back the confirmation and leaves the search text alone.
  await page.keyboard.press('Escape')
  await other.getByRole('alert').waitFor({ state: 'detached' })
  expect(await search.inputValue()).toBe('saas')
  // The second clears the search, which brings RetailPulse's card back; the third closes the
  // library.
  await page.keyboard.press('Escape')
  await card('RetailPulse').getByText('Active', { exact: true }).waitFor()
  await page.keyboard.press('Escape')
  await library.waitFor({ state: 'detached' })
})
