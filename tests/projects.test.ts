/*
 * Carries a project file between two program instances, each with its own empty data folder, and
 * checks what the file holds, what it leaves out and what has to be supplied again on arrival.
 * Seeded connections and a saved query go out through the save dialog; a changed copy is opened on
 * the second machine, and the unchanged file is merged into the first. A last test feeds in
 * invalid JSON and backs out of the file chooser.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type {} from '@/frontend/shell/workbench'
import { shareBrowser, skipOnboarding } from './support/browser'
import { makeFolder, READY, startProgram } from './support/program'

const browser = shareBrowser()

/** Another data directory is as good as another machine. */
const startMachine = async () => {
  const page = await browser().newPage({ viewport: { width: 1400, height: 880 } })
  await skipOnboarding(page)
  // Waiting for READY yields the address to open.
  await page.goto(await startProgram({ configFolder: makeFolder() }).waitFor(READY))
  await page.getByText('100% Local · Zero Telemetry').waitFor()
  return page
}

/**
 * The chooser and the dialog that shows a project's contents can carry the same title; the "Type a
 * path" button tells the chooser apart.
 */
const fileDialogOf = (page: Page, title: string) =>
  page.getByRole('dialog', { name: title }).filter({ has: page.getByRole('button', { name: 'Type a path' }) })

const chooseFile = async (page: Page, title: string, path: string) => {
  await fileDialogOf(page, title).getByRole('button', { name: 'Type a path' }).click()
  await page.getByRole('textbox', { name: 'Path' }).fill(path)
  await page.keyboard.press('Enter')
}

const openProject = async (page: Page, path: string) => {
  await page.keyboard.press('Control+o')
  await chooseFile(page, 'Open Tessarel Project', path)
  // Looked up afresh at each use, so by then this finds the project's own dialog that follows the
  // chooser.
  return page.getByRole('dialog', { name: 'Open Tessarel Project' })
}

test('work is carried to another machine, where it waits offline for its data file', async () => {
  const dataFile = join(makeFolder(), 'shop.db')
  new Database(dataFile).exec('CREATE TABLE Orders (id INTEGER); INSERT INTO Orders VALUES (4711)').close()
  const here = await startMachine()
  // The function runs inside the page and cannot see the test's variables, so the path goes in as
  // an argument.
  await here.evaluate(async (filePath) => {
    const { connections, savedQueries } = window.workbench
    const login = { username: 'jane', password: 'tiger-lily' }
    await connections.save({ name: 'Warehouse', type: 'postgres', host: 'db1', port: 5432, ...login })
    // The fixed id ties the saved query and the favorite below to this connection.
    await connections.save({ id: 'shop', name: 'Shop', type: 'sqlite', filePath })
    await savedQueries.save({
      id: 'q',
      connectionId: 'shop',
      name: 'All orders',
      kind: 'sql',
      sql: 'SELECT * FROM Orders',
    })
    localStorage.setItem('vorlund.explorerFavorites.v1', '{"shop":[{"kind":"savedQuery","id":"q"}]}')
  }, dataFile)
  await here.reload()
  await here.getByText('Warehouse').first().waitFor()

  await here.keyboard.press('Control+Shift+s')
  const saving = here.getByRole('dialog', { name: 'Save Project As…' })
  // These counts stand before Warehouse is ticked; the query and the favorite both belong to Shop.
  await saving.getByText('1 Query · 0 Vuzuveru & Boards · 0 Worksheets · 1 Favorite').waitFor()
  await saving.getByRole('checkbox', { name: 'Warehouse' }).check()
  await saving.getByRole('textbox', { name: 'Project Name' }).press('Enter')
  await fileDialogOf(here, 'Save Tessarel Project').waitFor()
  // Escape closes the chooser alone: the save dialog must still be there for a second try.
  await here.keyboard.press('Escape')
  await saving.getByRole('button', { name: 'Save Project As…' }).click()
  const savedPath = join(makeFolder(), 'Shop.omproj')
  await fileDialogOf(here, 'Save Tessarel Project').getByRole('textbox').last().fill(savedPath)
  await here.keyboard.press('Enter')
  await here.getByRole('dialog', { name: 'Project Saved' }).getByText('2 connections · 1 query').waitFor()
  const text = readFileSync(savedPath, 'utf8')
  expect(text).not.toMatch(/jane|tiger-lily/)

  const there = await startMachine()
  const projectPath = join(makeFolder(), 'Shop.omproj')
  // Since the dot stops at a line end, this cuts one line, trailing comma included. The changed
  // text no longer passes as untouched, and without the hint the data file is reported missing
  // although it lies on the same disk.
  writeFileSync(projectPath, text.replace(/"relativePathHint": .*/, ''))
  const opening = await openProject(there, projectPath)
  await opening.getByText('This project file was edited outside Tessarel').waitFor()
  await opening.getByText('File not found on this computer').waitFor()
  await opening.getByText('Sign in required on this computer').waitFor()
  await opening.getByRole('button', { name: 'Open Project', exact: true }).click()

  const banner = there.getByRole('status').filter({ hasText: 'Local data file not found for Shop' })
  await there.getByRole('button', { name: '1 Saved Query' }).click()
  await there.getByRole('tab', { name: 'All orders' }).waitFor()
  await banner.getByRole('button', { name: 'Locate File…' }).click()
  await chooseFile(there, 'Locate Data File', dataFile)
  await there.getByText('Connected to Shop').waitFor()
  await there.getByText('Local data file not found').first().waitFor({ state: 'hidden' })
  await there.locator('.cm-content').press('Control+Enter')
  // Accepts 4711 with or without a thousands separator.
  await there.getByRole('gridcell', { name: /4,?711/ }).waitFor()
  expect(await there.evaluate(() => localStorage.getItem('vorlund.explorerFavorites.v1'))).toContain(
    'savedQuery',
  )

  // Back on the first machine, the file meets what it was made of.
  await here.getByRole('button', { name: 'Done' }).click()
  const merging = await openProject(here, savedPath)
  // The file at this path was never changed, so here it counts as verified.
  await merging.getByText('Verified .omproj').waitFor()
  await merging.getByText('2 matching connections already exist').waitFor()
  await merging.getByRole('radio', { name: 'Merge / Update Existing' }).check()
  await merging.getByRole('button', { name: 'Open Project', exact: true }).click()
  await here.getByText('Imported 2 connections, 1 query').waitFor()
  const connections = await here.evaluate(() => window.workbench.connections.list())
  // An array must match in length too, so the merge has added no duplicates, and Warehouse keeps
  // its password although the file carries none.
  expect(connections).toMatchObject([{ name: 'Shop' }, { name: 'Warehouse', hasStoredPassword: true }])
})

test('a damaged file is refused, and a cancelled choice leads back', async () => {
  const page = await startMachine()
  const path = join(makeFolder(), 'broken.omproj')
  writeFileSync(path, '{')
  const dialog = await openProject(page, path)
  await dialog.getByRole('alert').getByText('This file is not valid JSON').waitFor()
  await dialog.getByRole('button', { name: 'Choose Another File…' }).click()
  await fileDialogOf(page, 'Open Tessarel Project').getByRole('button', { name: 'Cancel' }).click()
  // Cancelling the new choice leads back to the same refusal.
  await dialog.getByRole('alert').waitFor()
  await page.keyboard.press('Escape')
  await dialog.waitFor({ state: 'hidden' })

  await page.keyboard.press('Control+o')
  // With no file chosen before, cancelling leaves no dialog behind.
  await fileDialogOf(page, 'Open Tessarel Project').getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('dialog').first().waitFor({ state: 'hidden' })
})
