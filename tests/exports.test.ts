/*
 * Runs queries in a shared app window, exports their results through the dialogs and reads the
 * written files back from disk. Each test makes a folder of its own for that. A toast tells that
 * the export is done, so the tests wait for it before they read.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { makeFolder } from './support/program'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

test('a result of which the window holds a part is exported whole, where the user says', async () => {
  const page = await openDatabase('')
  const folder = makeFolder()
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.locator('.cm-focused').waitFor()
  await page.keyboard.insertText(
    'WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 6000) SELECT i AS id FROM n',
  )
  await page.keyboard.press('Control+Enter')
  // Among the numbers 1 to 6000 only 4999 contains these digits, so the current view shrinks to
  // one row while the full result keeps 6,000.
  await page.getByPlaceholder('Filter rows…').fill('4999')
  await page.getByRole('button', { name: 'Export', exact: true }).click()

  const dialog = page.getByRole('dialog', { name: 'Export Data' })
  await dialog.getByText('Current 1 rows').waitFor()
  expect(await dialog.getByRole('textbox', { name: 'Filename' }).inputValue()).toMatch(/.\.xlsx$/)
  await dialog.getByRole('radio', { name: 'Comma-Separated' }).click()
  await dialog.getByRole('radio', { name: 'Full query result (6,000 rows)' }).click()
  await dialog.getByRole('checkbox', { name: 'Open file after export' }).uncheck()
  await dialog.getByRole('button', { name: 'Export to…' }).click()

  const files = page.getByRole('dialog', { name: 'Export results' })
  await files.getByRole('button', { name: 'Type a path' }).click()
  await files.getByRole('textbox', { name: 'Path' }).fill(folder)
  await page.keyboard.press('Enter')
  // The dialog shows just the last part of the folder's path. Waiting for it makes sure the folder
  // is entered before the name is given.
  await files.getByText(`in ${folder.split('/').at(-1)}`).waitFor()
  await files.getByRole('textbox', { name: 'Name', exact: true }).fill('numbers')
  await page.keyboard.press('Enter')

  await page.getByText('Exported 6,000 rows to ').waitFor()
  await dialog.waitFor({ state: 'hidden' })
  const lines = readFileSync(join(folder, 'numbers.csv'), 'utf8').split('\r\n')
  // Splitting gives the header, 6,000 rows and an empty string after the final line break: 6002
  // entries. The header has index 0, so row 6000 stands at index 6000.
  expect([lines.length, lines[0], lines[6000]]).toEqual([6002, 'id', '6000'])
})

test('a path pasted as the name is where the file goes, and what it lacks is told before', async () => {
  const page = await openDatabase('')
  const folder = makeFolder()
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.locator('.cm-focused').waitFor()
  await page.keyboard.insertText("SELECT 1 AS id, x'0102' AS photo")
  await page.keyboard.press('Control+Enter')
  await page.getByRole('button', { name: 'Export', exact: true }).click()

  const dialog = page.getByRole('dialog', { name: 'Export Data' })
  await dialog.getByRole('radio', { name: 'SQL INSERT' }).click()
  await dialog.getByText("The content of 1 column isn't exported: photo.").waitFor()
  await dialog.getByRole('checkbox', { name: 'Open file after export' }).uncheck()
  await dialog.getByRole('button', { name: 'Export to…' }).click()
  const files = page.getByRole('dialog', { name: 'Export results' })
  // The name holds a whole path without an extension; the chosen format adds .sql.
  await files.getByRole('textbox', { name: 'Name', exact: true }).fill(join(folder, 'photos'))
  await page.keyboard.press('Enter')

  await page.getByText('Exported 1 rows to photos.sql').waitFor()
  // The blob column stays in the statement, with NULL in place of its bytes.
  expect(readFileSync(join(folder, 'photos.sql'), 'utf8')).toContain('VALUES (1, NULL);')
})
