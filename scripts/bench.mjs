/*
 * Measures the speed and size of the built program and prints a line for each figure beside its
 * aim. `start` launches the program as a child process. After two launches for the start time, a
 * third one serves the browser page that the page benchmarks share. They run one after another, in
 * one temporary config folder, so each meets the state that earlier ones left. The aims are only
 * printed; a missed one does not stop the run.
 */
import { spawn } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { findShortest } from './bench/findShortest.mjs'
import { prepare } from './prepare.mjs'
import { fail, root } from './program.mjs'

await prepare()
/**
 * Becomes the program's `XDG_CONFIG_HOME`, so the runs keep away from the user's own settings.
 * Many benchmarks also receive it as their folder.
 */
const configFolder = mkdtempSync(join(tmpdir(), 'tessarel-bench-'))

/**
 * Starts the program and returns what it printed first after `pattern`, and how long that took.
 * @param {'headless' | 'none'} window
 * @param {RegExp} pattern
 */
const start = async (window, pattern) => {
  // Taken before the spawn, so the time includes starting Node itself.
  const began = performance.now()
  const program = spawn(process.execPath, [`${root}scripts/start.mjs`], {
    env: { ...process.env, XDG_CONFIG_HOME: configFolder, TESSAREL_WINDOW: window },
  })
  // Output arrives in pieces that can split a line, so the pattern is tried on all text so far. It
  // needs one capture group, whose text becomes the result.
  const text = await new Promise((resolve) => {
    let printed = ''
    program.stdout.on('data', (data) => {
      printed += data
      const match = pattern.exec(printed)
      if (match) resolve(match[1])
    })
    // Stays attached after the start, so a program that ends during a later benchmark is reported
    // too.
    program.on('close', () => fail(`The program has ended. It printed: ${printed}`))
  })
  const milliseconds = performance.now() - began
  const end = () =>
    new Promise((resolve) => {
      // Takes off the listener that calls `fail` first, since this ending is wanted, then resolves
      // once the process has closed.
      program.removeAllListeners('close').on('close', resolve)
      program.kill('SIGTERM')
    })
  return { program, text, milliseconds, end }
}

/** @param {string} what @param {string} figure @param {string} aim */
const report = (what, figure, aim) => console.log(`${what.padEnd(52)}${figure.padStart(10)}   ${aim}`)

const first = await start('headless', /(loaded)/)
await first.end()
/**
 * Only this start is reported. It finds the config folder as the first one left it, and that one
 * has fully ended.
 */
const second = await start('headless', /(loaded)/)
report('start to usable window, second start', `${Math.round(second.milliseconds)} ms`, 'under 1,200 ms')
await second.end()

const { chromium } = await import('playwright-core')
/**
 * Here the captured text is the address that the program prints, which the pages open below.
 */
const { program, text, end } = await start('none', /(http:\S+)/)
const browser = await chromium.launch({ executablePath: process.env.TESSAREL_BROWSER })
const page = await browser.newPage()
// Init scripts run before the page's own, so the welcome is already marked as completed when the
// page first reads its storage.
await page.addInitScript(
  `localStorage['vorlund.onboarding.v1'] = '{"welcomeCompleted":true,"checklistDismissed":true}'`,
)
await page.goto(text)
/**
 * Runs inside the page and can use nothing from this script. The requests go one after another, so
 * 250 ms for all 500 means 0.5 ms each.
 */
const timeRequests = async () => {
  const { workbench } = /** @type {any} */ (globalThis)
  const began = performance.now()
  for (let i = 0; i < 500; i++) await workbench.app.getBranding()
  return (performance.now() - began) / 500
}
// The first ones wait for a page that is still starting.
const roundTrip = await findShortest(() => page.evaluate(timeRequests))
report('small request and reply', `${roundTrip.toFixed(2)} ms`, 'about 0.5 ms')

// `/proc` exists on Linux, so other systems get no such line. It is read before the benchmarks
// that use the config folder, while the program is still at rest.
if (process.platform === 'linux') {
  const status = readFileSync(`/proc/${program.pid}/status`, 'utf8')
  // `VmRSS` is given in kB: 102400 becomes 100 MB.
  const megabytes = Number(/VmRSS:\s+(\d+)/.exec(status)?.[1]) / 1024
  report('back end at rest, without connections', `${Math.round(megabytes)} MB`, 'under 100 MB')
}

const { benchSqlite } = await import('./bench/benchSqlite.mjs')
/**
 * The second figure is the yardstick for the first: if the engine alone takes 40 ms, the page
 * should see the rows in under 120 ms.
 */
const { fromPage, alone } = await benchSqlite(page, configFolder)
report('100,000 rows from SQLite, seen from the page', `${Math.round(fromPage)} ms`, 'under 3 bare reads')
report('the same, read by the engine alone', `${Math.round(alone)} ms`, 'the bare read')

const { benchGrid } = await import('./bench/benchGrid.mjs')
const { few, many, longestFrame } = await benchGrid(page)
report('5,000 rows of 30 columns, from the reply to the grid', `${Math.round(few)} ms`, 'under 100 ms')
report('the same for 100,000 rows', `${Math.round(many)} ms`, 'under 100 ms')
report('scrolling them, the longest frame', `${Math.round(longestFrame)} ms`, 'under 32 ms')

const { benchTyping } = await import('./bench/benchTyping.mjs')
const { keyPress, suggestions } = await benchTyping(page, configFolder)
report('a key press in 2,000 lines of SQL', `${keyPress.toFixed(1)} ms`, 'under 16 ms')
report('its suggestions out of 3,000 tables', `${suggestions.toFixed(1)} ms`, 'under 16 ms')

const { benchSheetView } = await import('./bench/benchSheetView.mjs')
const sheet = await benchSheetView(page)
report('a worksheet of 10,000 rows: an edit to the screen', `${sheet.edit.toFixed(1)} ms`, 'under 16 ms')
report('an arrow key in it', `${sheet.arrow.toFixed(1)} ms`, 'under 16 ms')
report('a typed character', `${sheet.character.toFixed(1)} ms`, 'under 16 ms')
report('its autosave of 100,000 cells, the longest frame', `${Math.round(sheet.autosave)} ms`, 'under 100 ms')
report('scrolling 50,000 × 200 cells, the longest frame', `${Math.round(sheet.scrolling)} ms`, 'under 32 ms')

const { benchLargeSheet } = await import('./bench/benchLargeSheet.mjs')
/**
 * A second page on the same program, so that one can send requests while the other is busy with
 * the large sheet.
 */
const other = await browser.newPage()
await other.goto(text)
const waits = await benchLargeSheet(page, other)
report(
  'another request while that sheet is opened and saved',
  `${Math.round(waits.anything)} ms`,
  'under 200 ms',
)
report('the list of worksheets meanwhile', `${Math.round(waits.list)} ms`, 'under 200 ms')
report('another worksheet opened meanwhile', `${Math.round(waits.open)} ms`, 'under 200 ms')

const { benchCanvas } = await import('./bench/benchCanvas.mjs')
const canvas = await benchCanvas(page, configFolder)
report('a query of 48 fields: a key press to the new SQL', `${canvas.key.toFixed(1)} ms`, 'under 16 ms')
report('one of its 12 cards dragged, the longest frame', `${Math.round(canvas.drag)} ms`, 'under 32 ms')

const { benchCharts } = await import('./bench/benchCharts.mjs')
/**
 * Gets the folder but no page, so no browser page takes part in these two figures.
 */
const { byMonth, byCustomer } = await benchCharts(configFolder)
report("100,000 rows to a chart's series, by month and city", `${Math.round(byMonth)} ms`, 'under 100 ms')
report('the same, by the largest of 5,000 customers', `${Math.round(byCustomer)} ms`, 'under 100 ms')

const { benchStudio } = await import('./bench/benchStudio.mjs')
const { drop, pivot, filterList } = await benchStudio(page, configFolder)
report('a field dropped, to the chart of 100,000 rows', `${Math.round(drop)} ms`, 'under 100 ms')
report('the same, to a pivot of 5,000 rows by 12 columns', `${Math.round(pivot)} ms`, 'under 150 ms')
report("a filter's list of their 5,000 customers", `${Math.round(filterList)} ms`, 'under 50 ms')

const { benchDashboard } = await import('./bench/benchDashboard.mjs')
const board = await benchDashboard(page, configFolder)
report('12 tiles over 50,000 rows: opened to all drawn', `${Math.round(board.open)} ms`, 'under 1,000 ms')
report('a click on one, to the others redrawn', `${Math.round(board.click)} ms`, 'under 100 ms')
report('a tile dragged, the longest frame', `${Math.round(board.drag)} ms`, 'under 32 ms')

const { benchExports } = await import('./bench/benchExports.mjs')
/**
 * The label speaks of "those tiles", so this belongs after the dashboard benchmark and on the same
 * page.
 */
const exported = await benchExports(page, configFolder)
report('those tiles as a PDF', `${Math.round(exported.pdf)} ms`, 'under 3,000 ms')
report('a filter in their Briefcase', `${Math.round(exported.filter)} ms`, 'under 200 ms')

const { benchOpenedScorecard, benchScorecard } = await import('./bench/benchScorecard.mjs')
report(
  'a scorecard of 20 metrics over 100,000 rows',
  `${Math.round(await benchScorecard(configFolder))} ms`,
  'under 300 ms',
)

/**
 * Unlike the figure before it, this one is taken in the page, as a longest frame.
 */
const goals = await benchOpenedScorecard(page)
report('one of 100 metrics opened, the longest frame', `${Math.round(goals)} ms`, 'under 200 ms')

const { benchMap } = await import('./bench/benchMap.mjs')
const map = await benchMap(page, configFolder)
report('100,000 coordinates to clusters on screen', `${Math.round(map.clusters)} ms`, 'under 500 ms')
report('dragging that map, the longest frame', `${Math.round(map.dragging)} ms`, 'under 32 ms')

const { benchTreeAndCalendar } = await import('./bench/benchTreeAndCalendar.mjs')
const explored = await benchTreeAndCalendar(page, configFolder)
report('a click in a tree of three levels, 100,000 rows', `${Math.round(explored.click)} ms`, 'under 100 ms')
report('a hovered day among five years', `${explored.hover.toFixed(1)} ms`, 'under 16 ms')

const { benchFormulas } = await import('./bench/benchFormulas.mjs')
/**
 * The results mix scales: edits are shown with one decimal against a 16 ms aim, and longer
 * calculations are rounded to whole milliseconds.
 */
const formulas = await benchFormulas(configFolder)
report('10,000 rows, 20,000 formulas: first calculation', `${Math.round(formulas.first)} ms`, 'under 300 ms')
report('a value edited there, the engine alone', `${formulas.valueEdit.toFixed(1)} ms`, 'under 16 ms')
report('a formula edited there, the engine alone', `${formulas.formulaEdit.toFixed(1)} ms`, 'under 16 ms')
report('the first value of a running total edited', `${Math.round(formulas.runningTotal)} ms`, 'under 90 ms')
report('10,000 exact lookups over 10,000 rows', `${Math.round(formulas.lookups)} ms`, 'under 300 ms')
report('10,000 ranks by COUNTIF over 10,000 rows', `${Math.round(formulas.ranks)} ms`, 'under 300 ms')

const { benchAssistant } = await import('./bench/benchAssistant.mjs')
const context = await benchAssistant(configFolder)
report("the assistant's context of 2,000 tables of 30 columns", `${Math.round(context)} ms`, 'under 100 ms')

const { benchLibrary } = await import('./bench/benchLibrary.mjs')
const library = await benchLibrary(page, configFolder)
report('the library of 5,000 tables of 30 columns, drawn', `${Math.round(library.open)} ms`, 'under 200 ms')
report('a key in its search', `${Math.round(library.key)} ms`, 'under 50 ms')
report('scrolling it, the longest frame', `${Math.round(library.scrolling)} ms`, 'under 32 ms')

const { benchPalette } = await import('./bench/benchPalette.mjs')
/**
 * Receives only the page, while its label refers to the 5,000 tables of the library benchmark, so
 * keep it after that one.
 */
const palette = await benchPalette(page)
report('the command palette over those tables, opened', `${Math.round(palette.open)} ms`, 'under 50 ms')
report('a key in it', `${palette.key.toFixed(1)} ms`, 'under 16 ms')

/**
 * The time comes from the page's own reply, so the trip between this script and the browser is
 * left out.
 */
const { elapsedMs } = await page.evaluate(() =>
  /** @type {any} */ (globalThis).workbench.samples.open('financial-banking'),
)
report("a sample company's first open", `${Math.round(elapsedMs)} ms`, 'under 400 ms')

const assets = `${root}dist/page/assets/`
const html = readFileSync(`${root}dist/page/index.html`, 'utf8')
/**
 * Counts the assets that `index.html` names, plus the Latin variable fonts, which are matched by
 * file name. Each file is compressed by itself and the sizes are added, as separate downloads
 * would be.
 */
const firstLoad = readdirSync(assets)
  .filter((name) => html.includes(name) || /-latin-wght-.*\.woff2$/.test(name))
  .reduce((sum, name) => sum + gzipSync(readFileSync(assets + name)).length, 0)
report('first load of the page, compressed', `${Math.round(firstLoad / 1024)} kB`, 'under 400 kB')

// The order matters: the page goes first, then the program is awaited, and only then is the folder
// it was using removed.
await browser.close()
await end()
rmSync(configFolder, { recursive: true, force: true })
