/*
 * Drives the welcome dialog and the Quickstart guide through a real page. Progress lives in one
 * localStorage record, which a test writes first and then loads by a reload, so the order of those
 * two steps matters. The first test starts from an empty record and ends with the greeting by
 * name; the second starts one step short of the end and interrupts the celebration.
 */
import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openWindow, openDatabase } = shareWindow()

const ONBOARDING = 'vorlund.onboarding.v1'

test('a newcomer picks a role, gives a name and is led to four first successes', async () => {
  const page = await openWindow()
  await page.evaluate((key) => localStorage.setItem(key, '{}'), ONBOARDING)
  await page.reload()
  const welcome = page.getByRole('dialog', { name: 'Welcome to Tessarel' })
  await welcome.getByText('Your Data Never Leaves This Computer').waitFor()
  // The welcome must survive this click at the left edge of the page, as the next line still fills
  // its field.
  await page.mouse.click(5, 400)
  await welcome.getByLabel('What should we call you?').fill('  Sam   Lee ')
  // Tab leaves the name field for the roles. End picks the last one, ArrowRight wraps round to the
  // first and ArrowLeft wraps back.
  await page.keyboard.press('Tab')
  for (const [key, role] of [
    ['End', 'Data Analyst'],
    ['ArrowRight', 'Database Administrator'],
    ['ArrowLeft', 'Data Analyst'],
  ] as const) {
    await page.keyboard.press(key)
    await welcome.getByRole('button', { name: `Start as ${role}` }).waitFor()
  }
  await welcome.getByRole('button', { name: 'Try ZozorUD Playground' }).click()
  await page.getByRole('button', { name: 'Data Analyst (active' }).waitFor()

  await page.getByRole('button', { name: 'Quickstart · 1/4' }).click()
  const guide = page.getByRole('dialog', { name: 'Quickstart Guide' })
  await guide.getByRole('button', { name: 'Open' }).click()
  await page.getByRole('tab', { name: 'Product Revenue Forecast', selected: true }).waitFor()
  // Trying ZozorUD has already counted as the first step, so Open makes two and this makes three.
  await guide.getByRole('button', { name: 'Wizard' }).click()
  await page.getByRole('button', { name: 'Quickstart · 3/4' }).waitFor()
  await guide.getByRole('button', { name: 'Ask AI' }).click()
  await page.getByRole('button', { name: "All 4 explored — you're ready to roll!" }).waitFor()
  await guide.waitFor({ state: 'detached' })

  await page.reload()
  await page.getByRole('heading', { name: /^Good \w+, Sam Lee/ }).waitFor()
  expect(await welcome.count()).toBe(0)
})

test('a celebration that is cut short ends as if complete, and the guide comes back whole', async () => {
  const page = await openDatabase('CREATE TABLE orders (id)')
  // Three of the four steps; the missing one is done with Wizard below.
  const completedChecklistSteps = ['open_zozorud', 'open_worksheet_or_insight', 'try_schema_only_ai']
  await page.evaluate(([key, value]) => localStorage.setItem(key, value), [
    ONBOARDING,
    JSON.stringify({ welcomeCompleted: true, completedChecklistSteps }),
  ] as const)
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  await page.getByRole('button', { name: 'Quickstart · 3/4' }).click()
  const guide = page.getByRole('dialog', { name: 'Quickstart Guide' })
  await guide.getByRole('button', { name: 'Wizard' }).click()
  await guide.getByText('All 4 explored').waitFor()
  await page.getByRole('button', { name: 'Tessarel Beta release' }).click()
  // Polled, because the record may be written a moment after the click returns.
  await expect
    .poll(() => page.evaluate((key) => localStorage.getItem(key), ONBOARDING))
    .toContain('"checklistDismissed":true')

  await page.keyboard.press('Control+k')
  await page.keyboard.type('quickstart')
  await page.keyboard.press('Enter')
  await guide.getByText('All 4 explored').waitFor()
  await page.keyboard.press('Escape')
  await guide.waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'Quickstart · 4/4' }).waitFor()
})
