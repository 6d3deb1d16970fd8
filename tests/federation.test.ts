/*
 * Stages tables and files from several connections in one sandbox, joins them with DuckDB and
 * follows the sandbox through saving, closing, reopening and deletion. The first test builds its
 * sources itself and goes on step by step, each step relying on the state the last one left. The
 * second starts from the built-in demo and passes its result on to the other tools. Both share the
 * helpers that sandboxOf returns, and the page's window.workbench serves to change state without
 * going through the interface.
 */
import { writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { shareWindow } from './support/window'

const { openDatabase, openWindow } = shareWindow()

const ORDERS = `
  CREATE TABLE Orders AS
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 6000)
  SELECT i AS Id, iif(i % 2, 'N', 'S') AS Code FROM n`

const sandboxOf = (page: Page) => {
  // The clean-up is registered before anything is saved and runs however the test ends, so a
  // failure halfway leaves no saved sandbox behind in the shared window.
  onTestFinished(() =>
    page.evaluate(async () => {
      const { federation } = window.workbench
      for (const { id } of await federation.listSaved()) await federation.deleteSaved(id)
    }),
  )
  const view = page.getByRole('region', { name: 'Cross-Source Sandbox', exact: true })
  // Locators are resolved anew at each use. One dialog locator therefore serves for all the
  // dialogs that the test opens in turn, and means the last one in the document at that moment.
  return {
    view,
    dialog: page.getByRole('dialog').last(),
    press: (name: string | RegExp) => view.getByRole('button', { name }).click(),
    back: () => page.getByRole('tab', { name: 'Cross-Source Sandbox' }).click(),
  }
}

test('a table and a file are staged and joined, and the saved sandbox comes back with its query', async () => {
  const page = await openDatabase(ORDERS)
  const { view, dialog, press, back } = sandboxOf(page)
  const [shop] = await page.evaluate(() => window.workbench.connections.list())
  // The CSV file goes into the folder of the Shop database, whose path only the saved connection
  // tells.
  const filePath = join(dirname(shop?.filePath ?? ''), 'areas.csv')
  writeFileSync(filePath, 'code,Title\nN,Northern\nS,Southern\n')
  const areas = await page.evaluate(
    (filePath) => window.workbench.connections.save({ name: 'Areas', type: 'csv', filePath }),
    filePath,
  )
  // The connection was saved through window.workbench and not in the page's own forms, so the page
  // is loaded again before the sandbox has to offer it.
  await page.reload()
  const hub = page.getByRole('navigation', { name: 'Workspace' })
  await hub.getByRole('button', { name: 'Cross-Source Sandbox' }).click()
  const chooseFirstOf = async (connection: RegExp, table: RegExp) => {
    await press('Add Source')
    await dialog.getByRole('combobox').click()
    await page.getByRole('option', { name: connection }).click()
    await dialog.getByRole('option', { name: table }).waitFor()
    // ArrowDown in the search box moves to the first table. Waiting for the option beforehand
    // matters, since a key pressed on an empty list would choose nothing.
    await dialog.getByRole('searchbox').press('ArrowDown')
  }

  await chooseFirstOf(/^Shop \(/, /^Orders/)
  // Orders has 6,000 rows and the budget is 5,000, so staging cuts the table off and must say so.
  await dialog.getByRole('radio', { name: '5k', exact: true }).check()
  await dialog.getByRole('button', { name: 'Stage Source' }).click()
  await view.getByText('"Orders" hit its row budget.').waitFor()

  await chooseFirstOf(/^Areas \(/, /^areas/)
  const alias = dialog.getByRole('textbox', { name: 'DuckDB Alias' })
  // The alias differs from the staged "Orders" only in case and still counts as taken.
  await alias.fill('ORDERS')
  await dialog.getByText('Alias "ORDERS" is already staged in this session.').waitFor()
  await alias.fill('places')
  await alias.press('Enter')
  await view.getByRole('article', { name: 'places' }).getByText('2 rows · 2 cols').waitFor()

  await press('Write SQL (DuckDB)')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await page.keyboard.press('Enter')
  await back()
  await view.getByText('Persists across restarts with this saved sandbox').waitFor()
  await press('Update Saved')
  await dialog.getByRole('textbox', { name: 'Sandbox Name' }).fill('Areas of orders')
  await page.keyboard.press('Enter')
  await view.getByRole('heading', { name: 'Areas of orders' }).waitFor()

  // Ends the live sessions behind the interface's back; the saved sandboxes stay. What is shown
  // afterwards has to come from staging the saved sources again.
  const closeSessions = () =>
    page.evaluate(async () => {
      const { federation } = window.workbench
      for (const { sessionId } of await federation.listSessions()) await federation.closeSession(sessionId)
    })
  await closeSessions()
  await page.reload()
  await hub.getByRole('button', { name: 'Areas of orders' }).click()
  await press(/Federated_Query/)
  await page.getByText('Northern').first().waitFor()
  // The note about cut-off rows has to appear again for the restored sandbox, as its join also
  // sees only 5,000 of the 6,000 orders.
  await page.getByText('Orders: first 5,000 rows only').waitFor()
  await closeSessions()
  // This time the page isn't reloaded, so the query tab still points to a session that is gone.
  await page.keyboard.press('Control+Enter')
  await page.getByText('The sandbox "Areas of orders" is closed.').waitFor()
  await page.getByRole('button', { name: 'Open Again' }).click()
  await page.getByText('Northern').first().waitFor()

  await back()
  // Without its connection the source "places" can't be staged again. It is also removed from the
  // open session, but the saved sandbox still lists it, which is why reopening reports one source
  // that could not reconnect.
  await page.evaluate((id) => window.workbench.connections.delete(id), areas.id)
  await view.getByRole('article', { name: 'places' }).getByRole('button', { name: 'Remove' }).click()
  await view.getByText('1 / 12 source').waitFor()
  await press(/^Areas of orders/)
  await view.getByText('1 source could not auto-reconnect').waitFor()
  await press('Update Saved')
  await page.keyboard.press('Enter')
  // Saving now would lose "places" from the saved sandbox, so the app asks first. After the
  // consent one source is left.
  await page.getByText(/places \(Areas\) could not be staged/).waitFor()
  await page.getByRole('button', { name: 'Drop and Save' }).click()
  await page.getByText('Saved sandbox "Areas of orders" (1 source)').waitFor()

  await press('Delete saved sandbox Areas of orders')
  const question = page.getByRole('alertdialog', { name: 'Delete "Areas of orders"?' })
  // The query saved further up belongs to the sandbox and is deleted with it.
  await question.getByText('1 saved query goes with it.').waitFor()
  await question.getByRole('button', { name: 'Delete' }).click()
  await view.getByRole('heading', { name: /^Federation Sandbox #\d+$/ }).waitFor()
  // The fresh sandbox has no sources, so there is nothing to write SQL about.
  expect(await view.getByRole('button', { name: 'Write SQL (DuckDB)' }).isDisabled()).toBe(true)
})

test("the demo is staged from nothing and handed to every tool; the sample's overview offers it too", async () => {
  const page = await openWindow()
  const { view, press, back } = sandboxOf(page)
  const hub = page.getByRole('navigation', { name: 'Workspace' })
  await hub.getByRole('button', { name: 'Cross-Source Sandbox' }).click()
  await press('Try ZozorUD + Excel + CSV Demo')
  await view.getByText('3 / 12 sources').waitFor()
  await view.getByText('ZozorUD Revenue vs Q4 Targets (Federated)').waitFor()

  await press('Open in Worksheet')
  await page.getByText('Elena Vance').waitFor()
  // No connection is open, and the tab follows its worksheet all the same.
  const tab = page.getByRole('tab', { name: /ZozorUD vs Q4 Targets/ })
  await tab.getByText(', unsaved').waitFor()
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  // A poll is needed because the mark disappears some time after the click on Save.
  await expect.poll(() => tab.textContent()).not.toContain('unsaved')
  await back()
  await press('Build Insight / Dashboard')
  await page.getByRole('img', { name: /4 categories/ }).waitFor()
  await back()
  await press('Visual Brackwell')
  // The s flag lets the dots run across line breaks, as the SQL may be spread over several lines.
  await page
    .getByText(/JOIN.*q4_regional_targets.*Region/s)
    .first()
    .waitFor()

  await page.reload()
  await hub.getByRole('button', { name: 'ZozorUD (Sample)', exact: true }).click()
  await page.getByRole('button', { name: 'Run Joined SQL' }).click()
  await page.getByText('Elena Vance').waitFor()
  await page.getByText('Cross-Source · DuckDB').waitFor()
})
