/*
 * Works through worksheets in the page as a user does: pulling tables in, pointing formulas,
 * copying, saving, refreshing and exporting. sheetIn turns a page into helpers that find cells by
 * address, press keys and drag, and its shows polls until the cells hold the expected texts.
 * Changes at the source are sent through window.workbench, past the sheet, so a test has to press
 * Refresh before it expects them. The steps of a test build on each other: the selected cell and
 * the focus carry over from one key press to the next, so their order matters.
 */
import { join } from 'node:path'
import ExcelJS from 'exceljs'
import type { Locator, Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { startPostgres } from '@/providers/testing/startPostgres'
import { composeWord } from './support/inputMethod'
import { makeFolder } from './support/program'
import { shareWindow } from './support/window'

const { openDatabase, openConnection } = shareWindow()

/**
 * Units times price gives 7, 4 and 6, so a revenue column over these rows totals 17.
 */
const SHOP = `
  CREATE TABLE sales (item TEXT, units INTEGER, price REAL);
  INSERT INTO sales VALUES ('Tea', 2, 3.5), ('Cake', 1, 4), ('Jam', 3, 2);`

/** The worksheet in front, by the addresses of its cells. */
const sheetIn = (page: Page) => {
  const view = page.getByRole('region', { name: 'Worksheet' })
  // D12 becomes row 12 and column 4, as the code of D is 68. This reads one capital letter only,
  // so columns beyond Z can't be addressed.
  const cell = (address: string) =>
    view.locator(`[aria-rowindex="${address.slice(1)}"] [aria-colindex="${address.charCodeAt(0) - 64}"]`)
  // A part without a box counts as a point at 0, 0, so a drag from or to it would go to the corner
  // of the page.
  const middleOf = async (part: Locator): Promise<[number, number]> => {
    const { x = 0, y = 0, width = 0, height = 0 } = (await part.boundingBox()) ?? {}
    return [x + width / 2, y + height / 2]
  }
  return {
    view,
    cell,
    bar: view.getByRole('textbox', { name: 'Formula bar input' }),
    // Each poll reads all the listed cells anew, and only those are compared. The result is a
    // promise that the caller must await, or the check would not hold up the test.
    shows: (texts: Record<string, string>) =>
      expect
        .poll(async () =>
          Object.fromEntries(
            await Promise.all(
              Object.keys(texts).map(async (address) => [address, await cell(address).textContent()]),
            ),
          ),
        )
        .toEqual(texts),
    // The keys go one after another, since each acts on the selection that the one before has
    // left.
    press: async (...keys: string[]) => {
      for (const key of keys) await page.keyboard.press(key)
    },
    drag: async (from: Locator, to: Locator) => {
      await page.mouse.move(...(await middleOf(from)))
      await page.mouse.down()
      // Steps in between give the page several mousemove events while the button is down, as a
      // real drag would.
      await page.mouse.move(...(await middleOf(to)), { steps: 3 })
      await page.mouse.up()
    },
  }
}

const openBlankSheet = async () => {
  const page = await openDatabase('')
  await page.getByRole('button', { name: 'Create first worksheet' }).click()
  const sheet = sheetIn(page)
  // Selects A1, so that what a test types first lands there.
  await sheet.cell('A1').click()
  return { page, ...sheet }
}

test('a table is pulled into a sheet, modelled, refreshed, saved and opened again', async () => {
  const page = await openDatabase(SHOP)
  const { view, cell, shows, press } = sheetIn(page)
  await page
    .getByRole('button', { name: /^sales/ })
    .first()
    .click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Worksheet' }).click()

  await cell('D1').click()
  // The line break leaves D1 for D2, where the equals sign begins a formula that the arrow keys
  // can point.
  await page.keyboard.type('Revenue\n=')
  // Two steps left of D2 point at B2; after the asterisk pointing starts again from D2, so one
  // step gives C2. Enter moves to D3, ArrowUp goes back, and Control+d fills =B2*C2 down the
  // table.
  await press('ArrowLeft', 'ArrowLeft', '*', 'ArrowLeft', 'Enter', 'ArrowUp', 'Control+d')
  await view.getByRole('button', { name: '+ Totals Row' }).click()
  await shows({ D2: '7', D4: '6', A5: 'Totals', D5: '17' })

  // The row is inserted at the source through the bridge, so the snapshot in the sheet knows
  // nothing of it until the refresh.
  await page.evaluate(async () => {
    const [shop] = await window.workbench.connections.list()
    await window.workbench.query.execute({
      connectionId: shop?.id ?? '',
      sql: "INSERT INTO sales VALUES ('Pie', 4, 5)",
    })
  })
  await view.getByRole('button', { name: 'Refresh' }).click()
  await page.getByText('Refreshed snapshot (4 rows) — formulas recalculated').waitFor()
  // The new row pushes the totals from row 5 to row 6, the formula is carried into it with 4 * 5 =
  // 20, and the total grows from 17 to 37.
  await shows({ A5: 'Pie', D5: '20', D6: '37' })

  await cell('B2').click()
  await page.keyboard.type('10')
  await press('Control+s')
  await page.getByText('Saved "sales Worksheet" to Worksheets').waitFor()
  await page.getByRole('tab', { name: 'sales Worksheet' }).press('Delete')
  // The sheet must be gone before it is opened again, or the checks below could read the old view
  // instead of the saved one.
  await view.waitFor({ state: 'hidden' })
  await page.getByRole('button', { name: 'sales Worksheet' }).first().dblclick()
  // With 10 units of tea, D2 is 35, and 35 + 4 + 6 + 20 makes 65.
  await shows({ B2: '10', D6: '65' })
  await cell('B2').hover()
  expect(await view.getByRole('grid').getAttribute('title')).toBe('10 (Manually edited in local snapshot)')
})

test('in the least window at twice its size, a worksheet can be saved and exported', async () => {
  const page = await openDatabase(SHOP)
  await page.getByRole('button', { name: 'New Blank Worksheet' }).click()
  await page.setViewportSize({ width: 512, height: 340 })
  const header = page.getByRole('toolbar', { name: 'Worksheet', exact: true })
  for (const name of ['Save', 'Export']) {
    const box = await header.getByRole('button', { name, exact: true }).boundingBox()
    // The right edge of the button has to lie within the 512 pixels of the window. A button
    // without a box gives null, which fails the comparison too.
    expect(box && box.x + box.width).toBeLessThanOrEqual(512)
  }
})

test('a snapshot that holds only a part of its table says so, until a refresh brings the rest', async () => {
  // The recursive query counts from 1 to 6,000, a thousand rows more than the first snapshot
  // takes.
  const page = await openDatabase(`
    CREATE TABLE sales AS WITH RECURSIVE n(id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM n WHERE id < 6000)
    SELECT id FROM n`)
  const { view } = sheetIn(page)
  await page
    .getByRole('button', { name: /^sales/ })
    .first()
    .click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Worksheet' }).click()
  await view.getByText('Only 5,000 of 6,000 rows').waitFor()

  await view.getByRole('button', { name: 'Refresh' }).click()
  await view.getByText('sales · 6,000 rows').waitFor()
  // The count does not wait, so it comes after the new row count has appeared.
  expect(await view.getByText(/^Only /).count()).toBe(0)
})

test('a formula is pointed together with the mouse and the keys, far away and on another sheet', async () => {
  const { page, view, cell, bar, shows, press, drag } = await openBlankSheet()
  await page.keyboard.type('1\n3\n')
  await drag(cell('A1'), cell('A2'))
  // The fill carries on the series 1, 3 with 5 and 7, so A1 to A4 sum to 16.
  await drag(view.getByTitle('Drag to fill'), cell('A4'))
  await view.getByRole('button', { name: 'Add new sheet' }).click()
  await page.keyboard.type('100\n')
  await view.getByRole('tab', { name: 'Sheet1' }).click()

  await cell('C1').click()
  await page.keyboard.type('=SUM(')
  await drag(cell('A1'), cell('A4'))
  await press(',')
  // During pointing, even a double click only puts the cell into the formula, and does not open B2
  // for editing.
  await cell('B2').dblclick()
  // F4 turns the reference just pointed into $B$2. After the comma the jump starts from the
  // formula's own column and ends at its last row, C100.
  await press('F4', ',', 'Control+ArrowDown', ',')
  await view.getByRole('tab', { name: 'Sheet2' }).click()
  await cell('A1').click()
  expect(await bar.inputValue()).toBe('=SUM(A1:A4,$B$2,C100,Sheet2!A1')
  // Enter is pressed with Sheet2 in front and the bracket still open. The formula must land in C1
  // of the first sheet, where 16 from the series and 100 from Sheet2 make 116, as B2 and C100 are
  // empty.
  await press('Enter')
  await shows({ A4: '7', C1: '116' })
  // The typed word shows that the selection has returned to the first sheet and moved on to C2.
  await page.keyboard.type('next\n')
  await shows({ C2: 'next' })
})

test('keys and the Edit menu copy and paste, also what another program has copied', async () => {
  const { page, cell, shows, press } = await openBlankSheet()
  // Without these permissions the page's own calls to navigator.clipboard below would be refused.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  const edit = async (name: string) => {
    await page.getByRole('menuitem', { name: 'Edit' }).click()
    await page.getByRole('menuitem', { name }).click()
  }
  await press('2', 'Tab')
  await page.keyboard.type('=A1*2\n')
  // B1 holds =A1*2, which is 4. Pasted into C1 it shifts to =B1*2 and gives 8, while
  // Control+Shift+V puts the bare value 4 into D1.
  await press('ArrowUp', 'Control+c', 'ArrowRight', 'Control+v', 'ArrowRight', 'Control+Shift+V')
  await shows({ C1: '8', D1: '4' })

  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('=A1*2')
  // Quotes keep the line break inside the first cell, so this is one row of two cells, not two
  // rows.
  await page.evaluate(() => navigator.clipboard.writeText('"a\r\nc"\tb\r\n'))
  await cell('A3').click()
  // ArrowDown leads to A4, so that the menu pastes the same row once more, below the first.
  await press('Control+v', 'ArrowDown')
  await edit('Paste')
  await shows({ A3: 'a c', B3: 'b', B4: 'b' })
  // Cell and field show one line, but the text keeps both.
  await cell('A3').dblclick()
  await press('!', 'Enter')
  await shows({ A3: 'a c!' })
  await press('ArrowUp', 'Control+c')
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toContain('a\nc!')
  await edit('Select All')
  await edit('Delete')
  await shows({ A1: '', B4: '' })
  // One undo has to bring back the whole sheet, not just a single cell.
  await edit('Undo')
  await shows({ A1: '2', B4: 'b' })
})

test('an input method types into a cell, and its Enter does not leave it', async () => {
  const { page, view, shows, press } = await openBlankSheet()
  await composeWord(page, 'に')
  await composeWord(page, 'にほ', 'Enter')
  await page.keyboard.insertText('日本')
  // The editor still belongs to A1 and holds only the final word: the Enter that ended the
  // composition has neither committed the cell nor moved on.
  expect(await view.getByRole('textbox', { name: 'Edit cell A1' }).inputValue()).toBe('日本')
  await press('Enter')
  await shows({ A1: '日本' })
})

test('a formula is built in the picker from cells of the grid, and exported as a live one', async () => {
  const { page, view, cell, shows, press, drag } = await openBlankSheet()
  await page.keyboard.type('2\n3\n4\n')
  await cell('B1').click()
  await press('Shift+F3')
  const picker = page.getByRole('complementary', { name: 'Insert Formula Picker' })
  await picker.waitFor()
  await press('Escape')
  await picker.waitFor({ state: 'detached' })
  await press('Shift+F3')
  await picker.getByRole('searchbox').fill('the highest price')
  await picker.getByRole('button', { name: /^MAX/ }).click()
  await drag(cell('A1'), cell('A2'))
  await picker.getByRole('checkbox', { name: 'Fill down 2 rows' }).check()
  // The status text runs the label and the value together: 3 is the highest of A1 and A2.
  await expect.poll(() => picker.getByRole('status').textContent()).toBe('Live Preview3')
  // After scrolling far away, the user still gets to see where the formula went.
  await view.getByRole('grid').evaluate((grid) => grid.scrollTo(0, 1500))
  // Waiting until B1 has left the DOM makes sure that finding it again below takes a scroll back.
  await cell('B1').waitFor({ state: 'detached' })
  await picker.getByRole('button', { name: 'Insert Formula' }).click()
  // The range moves along with each filled row: MAX(A2:A3) and MAX(A3:A4) are both 4.
  await shows({ B1: '3', B2: '4', B3: '4' })

  await cell('C1').click()
  await page.keyboard.type('=IFNA(A1,0)\n')
  await view.getByRole('button', { name: 'Export', exact: true }).click()
  const dialog = page.getByRole('dialog', { name: 'Export Workbook', exact: true })
  await dialog.getByRole('button', { name: 'Replace IFNA → IFERROR' }).click()
  // The four are the three filled cells of column B and the formula in C1.
  await dialog.getByText('4 of 4 formulas compatible').waitFor()
  await dialog.getByRole('checkbox', { name: 'Open file after export' }).uncheck()
  await dialog.getByRole('button', { name: 'Export Workbook…' }).click()

  const folder = makeFolder()
  const files = page.getByRole('dialog', { name: 'Export workbook', exact: true })
  // The name is typed without an ending, and the file is still expected as final.xlsx.
  await files.getByRole('textbox', { name: 'Name', exact: true }).fill(join(folder, 'final'))
  await press('Enter')
  await page.getByText('Exported final.xlsx (1 sheet)').waitFor()
  // Typing without a click shows that the focus is back in the grid, at C2, where Enter had left
  // the selection before the export.
  await page.keyboard.type('typed at once\n')
  await shows({ C2: 'typed at once' })
  const [sheet] = (await new ExcelJS.Workbook().xlsx.readFile(join(folder, 'final.xlsx'))).worksheets
  expect(['B2', 'C1'].map((address) => sheet?.getCell(address).value)).toEqual([
    { formula: 'MAX(A2:A3)', result: 4 },
    { formula: 'IFERROR(A1,0)', result: 2 },
  ])
})

/**
 * Awaited at the top level, so the server is up before the tests are registered. Both PostgreSQL
 * tests connect to the same database on it, and they create different tables, clients and sales.
 */
const postgres = await startPostgres()

test.each([
  ['SQLite', () => openDatabase('')],
  ['PostgreSQL', () => openConnection({ type: 'postgres', database: 'postgres', ...postgres })],
])('on %s, a model stays true whatever becomes of its table', async (_, open) => {
  const page = await open()
  const { view, cell, shows, press } = sheetIn(page)
  const click = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).first().click()
  const run = (...statements: string[]) =>
    page.evaluate(async (statements) => {
      const [shop] = await window.workbench.connections.list()
      for (const sql of statements) {
        // A failed statement comes back as a value and does not throw, so it is thrown here to
        // stop the test at its cause.
        const { error } = await window.workbench.query.execute({ connectionId: shop?.id ?? '', sql })
        if (error) throw new Error(error)
      }
    }, statements)
  await run(
    'CREATE TABLE clients (id INTEGER PRIMARY KEY, name TEXT, qty INTEGER)',
    "INSERT INTO clients VALUES (10, 'Acme', 1), (20, 'Brill', 2), (30, 'Corda', 3)",
  )
  await click('Refresh database schema')
  await page
    .getByRole('button', { name: /^(public\.)?clients/ })
    .first()
    .click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Worksheet' }).click()
  await cell('D1').click()
  // The formulas give 10, 20 and 30. The note that follows in E3 belongs to Brill's row, and the
  // checks below watch whether it stays with that row.
  await page.keyboard.type('Value\n=C2*10\n=C3*10\n=C4*10\n')
  await cell('E3').click()
  await page.keyboard.type('call in May\n')
  await click('+ Totals Row')
  await press('Control+s')
  await page.getByText(/^Saved ".*" to Worksheets/).waitFor()

  await click('New tab options')
  await page.getByRole('menuitem', { name: /Scorecard/ }).click()
  // D3 is Brill's value and D5 the total. Both cells move later, and the metrics have to move with
  // them.
  for (const [name, address] of [
    ['Brill', 'D3'],
    ['All', 'D5'],
  ] as const) {
    await click(/Add Metric|Metric Manually/)
    const drawer = page.getByRole('dialog')
    await drawer.getByRole('textbox', { name: 'Metric Name' }).fill(name)
    await drawer.getByRole('radio', { name: 'Worksheet Cell' }).first().check()
    await drawer.getByRole('textbox', { name: 'Cell Reference (A1 notation)' }).fill(address)
    await drawer.getByRole('radio', { name: 'No Target' }).check()
    await click('Save Metric')
    await page.getByRole('article', { name }).waitFor()
  }

  /** What the sheet and the scorecard show after a change at the source. */
  const follow = async (sql: string, message: string, texts: Record<string, string>, figures: string[]) => {
    await run(sql)
    await page.getByRole('tab', { name: /clients Worksheet/ }).click()
    await view.getByRole('button', { name: 'Refresh' }).click()
    await page.getByText(message).waitFor()
    await shows(texts)
    await press('Control+s')
    await page.getByText(/^Saved ".*" to Worksheets/).waitFor()
    await page.getByRole('tab', { name: /Scorecard/ }).click()
    await click('Refresh')
    for (const [at, name] of ['Brill', 'All'].entries())
      await expect.poll(() => page.getByRole('article', { name }).textContent()).toContain(figures[at])
  }
  // Id 5 sorts first, so Brill moves from row 3 to row 4 and takes the note along. The metric
  // still reads 20, although D3 now belongs to Acme, and the total is 40 + 10 + 20 + 30 = 100.
  await follow(
    "INSERT INTO clients VALUES (5, 'Aalto', 4)",
    '(4 rows)',
    { B4: 'Brill', D4: '20', E3: '', E4: 'call in May', D6: '100' },
    ['20', '100'],
  )
  // Without Brill the total is 40 + 10 + 30 = 80. The metric must say that its row is gone and not
  // take the figure of Corda, who has moved up into D4.
  await follow(
    'DELETE FROM clients WHERE id = 20',
    '1 row that notes or formulas need was not found again at the source',
    { B4: 'Corda', D4: '30', E4: '', D5: '80' },
    ['is gone at its source', '80'],
  )
  await follow('DELETE FROM clients', '(0 rows)', { B2: '', D2: '0', D3: '0' }, ['is gone', '0'])
  // Id 20 is back with a quantity of 6, and the note and the metric find their row again: 60 for
  // Brill, and 70 with Zito's 10.
  await follow(
    "INSERT INTO clients VALUES (1, 'Zito', 1), (20, 'Brill', 6)",
    '(2 rows)',
    { B3: 'Brill', D3: '60', E3: 'call in May', D4: '70' },
    ['60', '70'],
  )
  // The renamed column arrives as a new one in D and pushes the formulas to E and the notes to F.
  // The old column keeps its last values, so the formulas still give 60 and 70.
  await follow(
    'ALTER TABLE clients RENAME COLUMN qty TO amount',
    'The column "qty" is gone at the source: its last values stay.',
    { C3: '6', D1: 'amount', D3: '6', E3: '60', E4: '70', F3: 'call in May' },
    ['60', '70'],
  )
})

describe('PostgreSQL', () => {
  test('a table is changed and modelled, a scorecard reads the model, and the workbook is exported', async () => {
    const page = await openConnection({ type: 'postgres', database: 'postgres', ...postgres })
    const { view, cell, shows, press } = sheetIn(page)
    const click = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).first().click()
    const run = (sql: string) =>
      page.evaluate(async (sql) => {
        const [shop] = await window.workbench.connections.list()
        await window.workbench.query.execute({ connectionId: shop?.id ?? '', sql })
      }, sql)
    await run('CREATE TABLE sales (item TEXT PRIMARY KEY, units INTEGER, price NUMERIC(8, 2))')
    await run("INSERT INTO sales VALUES ('Cake', 1, 4), ('Jam', 3, 2), ('Tea', 2, 3.5)")
    await click('Refresh database schema')

    await page
      .getByRole('article', { name: 'Database overview' })
      .getByRole('button', { name: /^(public\.)?sales$/ })
      .first()
      .click()
    await page.getByRole('tab', { name: /^Indexes & Keys/ }).click()
    await click('Create Index')
    const panel = page.getByRole('region', { name: 'Create Index on public.sales' })
    await panel.getByText('units', { exact: true }).click()
    // Looked up inside the panel, because the button that opened it bears the same name.
    await panel.getByRole('button', { name: 'Create Index', exact: true }).click()
    await page.getByRole('cell', { name: /^idx_sales_.*units$/ }).waitFor()

    await page.getByRole('tab', { name: 'Overview' }).click()
    await click('Top 5,000: public.sales')
    await page.getByRole('gridcell', { name: '2', exact: true }).last().dblclick()
    // Control+a selects the old value, so that 4 replaces it. Tea then has 4 units.
    await press('Control+a', '4', 'Enter')
    await page.getByText('Saved units').waitFor()

    await page
      .getByRole('main')
      .getByRole('button', { name: /Worksheet$/ })
      .click()
    await cell('D1').click()
    await page.keyboard.type('Revenue\n=B2*C2\n')
    await press('ArrowUp', 'Control+d')
    await click('+ Totals Row')
    // 4 for cake, 6 for jam and 4 * 3.5 = 14 for tea make 24; the pie adds 20 after the refresh,
    // which gives 44 one row further down.
    await shows({ D5: '24' })
    await run("INSERT INTO sales VALUES ('Pie', 4, 5)")
    await view.getByRole('button', { name: 'Refresh' }).click()
    await shows({ D6: '44' })
    await press('Control+s')
    await page.getByText(/^Saved ".*" to Worksheets/).waitFor()

    await click('New tab options')
    await page.getByRole('menuitem', { name: /Scorecard/ }).click()
    await click(/Add Metric|Metric Manually/)
    const drawer = page.getByRole('dialog')
    await drawer.getByRole('textbox', { name: 'Metric Name' }).fill('Takings')
    await drawer.getByRole('radio', { name: 'Worksheet Cell' }).first().check()
    await drawer.getByRole('textbox', { name: 'Cell Reference (A1 notation)' }).fill('D6')
    await drawer.getByRole('radio', { name: 'No Target' }).check()
    await click('Save Metric')
    await expect.poll(() => page.getByRole('article', { name: 'Takings' }).textContent()).toContain('44')

    await page.getByRole('tab', { name: /sales Worksheet/ }).click()
    await click('Export')
    await page.getByRole('checkbox', { name: 'Open file after export' }).uncheck()
    await click('Export Workbook…')
    const path = join(makeFolder(), 'sales.xlsx')
    await page.getByRole('textbox', { name: 'Name', exact: true }).fill(path)
    await press('Enter')
    await page.getByText('Exported sales.xlsx (1 sheet)').waitFor()
    const [sheet] = (await new ExcelJS.Workbook().xlsx.readFile(path)).worksheets
    // The sum has grown from three rows to four to take in the refreshed row, and the file carries
    // the result beside the formula.
    expect(sheet?.getCell('D6').value).toEqual({ formula: 'SUM(D2:D5)', result: 44 })
  })
})
