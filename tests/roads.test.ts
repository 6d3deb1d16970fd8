/*
 * Walks whole journeys through the program, from a first start in an empty data folder to results
 * that can be read off the screen or out of an exported file. One path leads each role from the
 * guide to a wallboard, one turns a drawn query into a dashboard and three reports, and one moves
 * a project with a PostgreSQL connection to a second instance. The helpers act on visible
 * controls, and startAs also collects browser errors and checks them when the test ends.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Locator, Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { startPostgres } from '@/providers/testing/startPostgres'
import type { TestServer } from '@/providers/testing/testServer'
import { shareBrowser } from './support/browser'
import { makeFolder, READY, startProgram } from './support/program'

const browser = shareBrowser()
const postgres = await startPostgres()

/** A first start in an empty data directory, through the welcome. Nothing may go wrong in the console. */
const startAs = async (role: string, way: string | RegExp = /^Try ZozorUD/) => {
  const page = await browser().newPage({ viewport: { width: 1400, height: 880 }, reducedMotion: 'reduce' })
  const errors: string[] = []
  // Both listeners are attached before the first navigation, so that errors during loading count
  // too. One hears logged errors, the other uncaught exceptions.
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
  page.on('pageerror', (error) => errors.push(error.message))
  await page.goto(await startProgram({ configFolder: makeFolder() }).waitFor(READY))
  // Checked after the test body, so an error late in the journey counts as much as one at the
  // start.
  onTestFinished(async () => {
    await page.close()
    expect(errors).toEqual([])
  })
  const welcome = page.getByRole('dialog', { name: 'Welcome to Tessarel' })
  await welcome.getByRole('radio', { name: role }).click()
  await press(welcome, way)
  return page
}

/**
 * The exact option binds plain strings; with a regular expression Playwright ignores it, and the
 * pattern alone decides.
 */
const press = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true }).click()

/**
 * Takes commands, connections and saved items alike: the text goes in at once, and Enter runs
 * whatever entry the palette then has selected.
 */
const runCommand = async (page: Page, typed: string) => {
  await page.keyboard.press('Control+k')
  await page.keyboard.insertText(typed)
  await page.keyboard.press('Enter')
}

const boardOf = (page: Page) => page.getByRole('region', { name: 'Dashboard', exact: true })

test.each([
  { role: 'Database Administrator', hasInsights: false },
  { role: 'Developer', hasInsights: true },
  { role: 'Data Analyst', hasInsights: true },
])('a new $role goes from the welcome to the wallboard', async ({ role, hasInsights }) => {
  const page = await startAs(role)
  await press(page, 'Quickstart · 1/4')
  const guide = page.getByRole('dialog', { name: 'Quickstart Guide' })
  await press(guide, 'Open')
  await page.getByRole('gridcell', { name: 'Scenario Assumptions' }).waitFor()
  await press(guide, 'Wizard')
  await page.getByRole('group', { name: 'Table Orders' }).waitFor()
  await press(guide, 'Ask AI')
  await press(page, 'Close Query Assistant')
  await guide.waitFor({ state: 'detached' })

  // An administrator starts without these buttons, so the role is switched first; the rest is then
  // the same for all three.
  if (!hasInsights) {
    expect(await page.getByRole('button', { name: /Executive|Wallboard/ }).count()).toBe(0)
    await runCommand(page, 'Switch Role: Developer')
  }
  await runCommand(page, 'Executive Dashboard')
  const board = boardOf(page)
  const scorecard = board.getByRole('region', { name: 'Commercial Performance Scorecard' })
  await board.getByText('$3,987,520.40').waitFor()
  await scorecard.getByText('228').waitFor()
  // The filter must reach both: the full amount 112,044.10 on the board and its short form $112K
  // on the scorecard.
  await press(board, 'Filter Mar 2026')
  await board.getByText('$112,044.10').waitFor()
  await scorecard.getByText('$112K').waitFor()
  await press(board, 'Clear')

  await press(board, 'Wallboard')
  const setup = page.getByRole('dialog', { name: 'Wallboard Kiosk' })
  await setup.getByRole('switch', { name: 'Enter OS fullscreen' }).click()
  await press(setup, 'Start Wallboard')
  await page.getByRole('region', { name: 'Wallboard kiosk controls' }).waitFor()
  // The total is whole again, so the cleared filter has not followed the board into the wallboard.
  await board.getByText('$3,987,520.40').waitFor()
  expect(await page.getByRole('tab').count()).toBe(0)
  await page.keyboard.press('Escape')
  await page.getByRole('tab', { name: /Executive/, selected: true }).waitFor()
})

/**
 * The full path is typed as the file's name, which spares walking through folders. It is returned
 * so that the test can read the file afterwards.
 */
const saveAs = async (page: Page, fileName: string) => {
  const path = join(makeFolder(), fileName)
  const name = page.getByRole('textbox', { name: 'Name', exact: true })
  await name.fill(path)
  await name.press('Enter')
  return path
}

test('a drawn query becomes SQL, a chart, a dashboard, and three kinds of report', async () => {
  const page = await startAs('Developer')
  await page.getByPlaceholder('Filter objects…').waitFor()
  await runCommand(page, 'Switch to Visual Brackwell')
  await page.getByRole('group', { name: 'Table Orders' }).waitFor()
  await press(page, 'Open in SQL Editor')
  // Waiting for TotalRevenue in the editor makes sure the generated SQL has arrived before it is
  // run.
  await page.locator('.cm-content', { hasText: 'TotalRevenue' }).press('Control+Enter')
  await press(page, 'Visualize')
  await page.getByRole('textbox', { name: 'Insight name' }).fill('Best customers')
  await page.keyboard.press('Control+s')
  await page.getByText('Saved insight "Best customers"').waitFor()

  await runCommand(page, 'New Dashboard')
  const board = boardOf(page)
  await press(board.getByRole('toolbar'), 'Add Tile')
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Best customers/ })
    .click()
  await page.keyboard.press('Escape')
  await board.getByLabel('Dashboard name').fill('Customers')
  await press(board, 'Save*')
  const chart = board.getByRole('region', { name: 'Best customers' }).getByRole('img', { name: /categories/ })
  // A label such as "2 categories, Northern to Southern" gives "Northern", which is later looked
  // for in the exported HTML.
  const [, firstCategory] = /categories, (.+) to /.exec((await chart.getAttribute('aria-label')) ?? '') ?? []

  const exportAs = async (entry: string | RegExp) => {
    await press(board, 'Export')
    await page.getByRole('menuitem', { name: entry }).click()
  }
  await exportAs('PDF Report')
  const pdf = await saveAs(page, 'report.pdf')
  await page.getByText('Exported Dashboard PDF report').waitFor()
  // latin1 turns each byte into one character, so binary content cannot upset the match; the s
  // flag lets it run across lines.
  expect(readFileSync(pdf, 'latin1')).toMatch(/^%PDF.*\/Subtype \/Image/s)

  await exportAs('PowerPoint')
  const deck = await saveAs(page, 'slides.pptx')
  await page.getByText(/^Exported .*\.pptx/).waitFor()
  // A .pptx is a ZIP archive, which stores entry names uncompressed, so the picture's path can be
  // found without unpacking.
  expect(readFileSync(deck).includes('ppt/media/image')).toBe(true)

  await exportAs('Interactive HTML Briefcase')
  await page.getByRole('switch', { name: 'Open in browser after export' }).click()
  await press(page, 'Export .html')
  const briefcase = await saveAs(page, 'briefcase.html')
  await page.getByRole('dialog').getByText('Exported Interactive Briefcase').waitFor()
  expect(readFileSync(briefcase, 'utf8').includes(`"${firstCategory}"`)).toBe(true)
  // Opened as a file from disk, so the chart has to draw without the program serving the page.
  await page.goto(pathToFileURL(briefcase).href)
  await page.getByRole('region', { name: 'Best customers' }).locator('canvas').waitFor()
})

/**
 * Serves both the form for a new connection and the later sign-in, whose buttons share the same
 * ending.
 */
const signIn = async (page: Page, { username, password }: TestServer) => {
  await page.getByRole('textbox', { name: 'Username' }).fill(username)
  await page.getByLabel(/^Password/).fill(password)
  await press(page, /& Connect$/)
}

test('a project shows the same numbers on another machine, once signed in', async () => {
  const here = await startAs('Developer')
  await here.getByText('Opened ZozorUD').waitFor()
  await here.keyboard.press('Control+n')
  const form = here.getByRole('dialog')
  await form.getByText('PostgreSQL', { exact: true }).click()
  await form.getByLabel('Connection Name').fill('Warehouse')
  await form.getByLabel('Host').fill(postgres.host)
  await form.getByLabel('Port').fill(String(postgres.port))
  await form.getByLabel('Database').fill('postgres')
  await signIn(here, postgres)
  // The first attempt goes out with TLS on and must be answered with this hint; then TLS is turned
  // off and the form sent again.
  await here.getByText(/To connect without encryption/).waitFor()
  await form.getByRole('checkbox', { name: 'Encrypt Connection (TLS)' }).uncheck()
  await press(form, /& Connect$/)
  await here.getByText('Connected to postgres').waitFor()
  await press(here, 'New SQL')
  await here.locator('.cm-content').press('Control+a')
  // 1 + 2 + … + 100 = 100 × 101 / 2 = 5050, shown as 5,050 on the other machine.
  await here.keyboard.insertText('SELECT SUM(n) AS takings FROM generate_series(1, 100) n')
  await here.keyboard.press('Control+Enter')
  await press(here, 'Visualize')
  await here.getByRole('textbox', { name: 'Insight name' }).fill('All takings')
  await here.keyboard.press('Control+s')
  await here.getByText('Saved insight "All takings"').waitFor()

  await here.keyboard.press('Control+Shift+s')
  const saving = here.getByRole('dialog', { name: 'Save Project As…' })
  await saving.getByRole('checkbox', { name: 'ZozorUD' }).check()
  await press(saving, 'Save Project As…')
  const path = await saveAs(here, 'All.omproj')
  await here.getByRole('dialog', { name: 'Project Saved' }).waitFor()

  // Begins without opening ZozorUD, so both connections have to come from the project.
  const there = await startAs('Data Analyst', /^Start as/)
  await there.keyboard.press('Control+o')
  await press(there, 'Type a path')
  await there.getByRole('textbox', { name: 'Path' }).fill(path)
  await there.keyboard.press('Enter')
  await press(there.getByRole('dialog'), 'Open Project')
  await there.getByText(/^Imported 2 connections/).waitFor()

  await runCommand(there, 'POSTGRES ·')
  await there.getByText('Sign in required to connect').waitFor()
  // Opened while still signed out: after the sign-in the number must appear without the insight
  // being opened again.
  await runCommand(there, 'All takings')
  await press(there.getByRole('status'), /^Sign In/)
  await signIn(there, postgres)
  await there.getByText('Connected to postgres').waitFor()

  await there.getByRole('region', { name: 'Vuzuveru' }).getByText('5,050').waitFor()

  await runCommand(there, 'SQLITE ·')
  await there.getByText('12 saved').waitFor()
  await runCommand(there, 'Executive Dashboard')
  await boardOf(there).getByText('$3,987,520.40').waitFor()
  await boardOf(there).getByText('$227.2K').first().waitFor()
})
