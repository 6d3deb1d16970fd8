/*
 * Types into the table grid as a person does and then reads the database to see what was really
 * stored. `changesRows` holds one long test that runs on SQLite, PostgreSQL and MariaDB; the other
 * tests use SQLite alone. The helpers work together: `openTable` shows the grid, `cell` points
 * into it, `type` writes to whatever has the focus, and `run` goes past the grid to check a result
 * or to play another client. Steps build on the rows and the focus that earlier steps left, so
 * their order can't be changed freely.
 */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { openMysqlEngine } from '@/providers/testing/openEngine'
import { startPostgres } from '@/providers/testing/startPostgres'
import { composeWord } from './support/inputMethod'
import { shareWindow } from './support/window'

const { openDatabase, openConnection } = shareWindow()

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

/**
 * Rows and columns count from 1, and the header is row 1 for the browser: `cell(page, 2, 4)` is
 * the fourth cell of `aria-rowindex` 3.
 */
const cell = (page: Page, row: number, column: number) =>
  page.locator(`[aria-rowindex="${row + 1}"] [role=gridcell][aria-colindex="${column}"]`)

/** Runs SQL past the grid, as another client would. Returns the rows as lines of text. */
const run = (page: Page, sql: string) =>
  page.evaluate(async (sql) => {
    const [profile] = await window.workbench.connections.list()
    const { error, resultSets } = await window.workbench.query.execute({
      connectionId: profile?.id ?? '',
      sql,
    })
    // A failing statement is reported in the result, so it's thrown here; otherwise a test would
    // go on with a setup that never happened.
    if (error) throw new Error(error)
    // The last result set counts. NULL becomes the text 'null', and a statement without result
    // sets gives undefined.
    return resultSets.at(-1)?.rows.map((row) => Object.values(row).map(String).join('|'))
  }, sql)

const openTable = async (page: Page, name: string) => {
  await page.getByRole('tab', { name: 'Overview' }).click()
  await button(page, new RegExp(`^Top 5,000: (\\w+\\.)?${name}$`)).click()
  await button(page, / rows? · \d+ ms/).waitFor()
}

const type = async (page: Page, text: string, key: string) => {
  // Puts the text in at once, without key events for its letters, so a field must have the focus
  // already.
  await page.keyboard.insertText(text)
  await page.keyboard.press(key)
}

const deleteRow = async (page: Page, row: number) => {
  await cell(page, row, 1).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Delete Row…' }).click()
  await page.getByRole('dialog').getByText('DELETE FROM').waitFor()
  await button(page, 'Delete Row').click()
}

/** Two keys that are one and the same float. */
const [EVEN, ODD] = ['9007199254740992', '9007199254740993']

/**
 * The two keys of shop 1 differ in their last digit alone, so an edit that passed through a
 * JavaScript number could hit the wrong row. `identity` is how a database spells a key that
 * numbers itself. Semicolons may stand only at the end of statements, because `setUp` splits
 * there.
 */
const shopScript = (identity: string) => `
  CREATE TABLE stock (shop INT, item BIGINT, name VARCHAR(20) NOT NULL UNIQUE, note VARCHAR(20), sold BOOLEAN,
    due DATE, total BIGINT, PRIMARY KEY (shop, item));
  INSERT INTO stock VALUES (1, ${EVEN}, 'Bolt', 'x', TRUE, '2026-01-02', 1), (1, ${ODD}, 'Nut', NULL, FALSE, NULL, 2),
    (2, 1, 'Rivet', 'y', NULL, NULL, 3);
  CREATE TABLE people (id ${identity} PRIMARY KEY, name VARCHAR(20) NOT NULL UNIQUE, city VARCHAR(20) DEFAULT 'Oslo');
  CREATE TABLE log (line VARCHAR(20));`

const changesRows = (open: () => Promise<Page>) =>
  test('cells are edited and rows inserted and deleted, and no other row changes', async () => {
    const page = await open()
    const stock = () =>
      run(
        page,
        'SELECT name, note, CASE WHEN sold THEN 1 ELSE 0 END AS sold, due, total FROM stock ORDER BY shop, item',
      )
    await openTable(page, 'stock')
    await page.getByRole('columnheader').nth(2).getByRole('button').click()
    await page.getByText('Sort: name ↑').waitFor()

    await cell(page, 1, 4).dblclick()
    await button(page, 'NULL').click()
    await cell(page, 2, 4).click()
    // An editor that is left as it opened changes nothing: NULL doesn't become empty text.
    await cell(page, 3, 4).click()
    // Backspace empties the note of Rivet: it ends as empty text, where the NULL button gave Bolt
    // a real NULL.
    await page.keyboard.press('Backspace')
    await cell(page, 2, 6).click()
    await type(page, '2027-03-04', 'Tab')
    // The total is reached by keys alone. It takes the odd number, so a value must keep its last
    // digit as well as a key.
    await page.keyboard.press('ArrowRight')
    await page.keyboard.press('Enter')
    await type(page, ODD, 'Tab')
    await cell(page, 2, 5).click()
    if (await button(page, 'Set true').isVisible()) await page.keyboard.press('Enter')
    // MariaDB's booleans are small integers.
    else await type(page, '1', 'Tab')
    // The notes of Bolt and Rivet, and due, total and sold of Nut, are 5 edits. They lie in 3
    // rows, and each row makes one statement.
    await page.getByText('5 unsaved edits').waitFor()
    await button(page, 'Preview SQL').click()
    await page.getByText('3 parameterized PK-scoped statements').waitFor()
    await button(page, 'Apply Changes').click()
    await page.getByText('Saved 3 changes (3 rows affected)').waitFor()
    // The text after the date is left open, since databases return dates differently. Rivet's sold
    // is still NULL and reads 0 because of the CASE.
    expect(await stock()).toEqual([
      expect.stringMatching(/^Bolt\|null\|1\|2026-01-02.*\|1$/),
      expect.stringMatching(`^Nut\\|null\\|1\\|2027-03-04.*\\|${ODD}$`),
      'Rivet||0|null|3',
    ])

    await cell(page, 1, 6).click()
    // Changes just the year in the text that the editor itself shows, so the format of the
    // database is kept.
    await type(
      page,
      (await page.getByRole('textbox', { name: 'due' }).inputValue()).replace('2026', '2030'),
      'Enter',
    )
    await page.getByText('Saved due').waitFor()
    expect((await stock())?.[0]).toContain('2030-01-02')

    // The row is found, although someone has written the same before.
    await run(page, "UPDATE stock SET name = 'Pin' WHERE shop = 2")
    // An update to equal values can count as 0 changed rows, as in MariaDB unless found rows are
    // asked for. That mustn't be taken for a missing row.
    await cell(page, 3, 3).click()
    await type(page, 'Pin', 'Enter')
    await page.getByText('Saved name').waitFor()

    await cell(page, 3, 3).click()
    await type(page, 'Nut', 'Enter')
    await page
      .getByText(/unique|duplicate/i)
      .first()
      .waitFor()
    await page.getByText('1 unsaved edit').waitFor()
    await run(page, 'DELETE FROM stock WHERE shop = 2')
    await button(page, 'Save Changes').click()
    await page.getByText('1 row was not found').waitFor()
    await page.getByText('Showing 1–2 of 2 rows').waitFor()

    await deleteRow(page, 2)
    await page.getByText(`Deleted row (shop = 1, item = ${ODD})`).waitFor()
    // Had the odd key been rounded to the even one, Bolt would be gone instead of Nut.
    expect(await stock()).toEqual([expect.stringContaining('Bolt')])
    await run(page, 'DELETE FROM stock')
    await deleteRow(page, 1)
    await page.getByText('nothing was deleted').waitFor()
    await page.getByText('Showing 0–0 of 0 rows').waitFor()

    await openTable(page, 'people')
    await page.keyboard.press('Control+Shift+N')
    // Nothing is filled in yet. The refusal must put the focus on the missing name, because the
    // text is then typed without a click.
    await button(page, 'Save Row ↵').click()
    await page.getByText('Required field missing: name').waitFor()
    await type(page, 'Ada', 'Enter')
    await page.getByText('Inserted row (#1)').waitFor()
    expect(await cell(page, 1, 3).textContent()).toBe('Oslo')
    await type(page, 'Ada', 'Tab')
    // Sets city to NULL, which isn't the same as leaving it out: the row ends as 'Grace|null', not
    // with 'Oslo', even after a failed save.
    await page.keyboard.press('Control+Shift+Backspace')
    await page.keyboard.press('Enter')
    await button(page, 'Retry Save ↵').waitFor()
    await cell(page, 2, 2).dispatchEvent('click') // Its editor may lie over it already.
    await page.getByRole('textbox', { name: 'name' }).fill('Grace')
    await page.keyboard.press('Enter')
    // Waits for the count and not for '#2', because a refused insert can use up a number in
    // PostgreSQL and MariaDB.
    await page.getByText('Showing 1–2 of 2 rows').waitFor()
    expect(await run(page, 'SELECT name, city FROM people ORDER BY id')).toEqual(['Ada|Oslo', 'Grace|null'])

    // This table has no primary key. Rows can be added, but none can be addressed, so editing and
    // deleting are closed.
    await openTable(page, 'log')
    await button(page, 'New Row').click()
    await type(page, 'started', 'Enter')
    await page.getByText('Inserted new row').waitFor()
    await cell(page, 1, 1).dblclick()
    await cell(page, 1, 1).click({ button: 'right' })
    expect(await page.getByRole('menuitem', { name: 'Delete Row…' }).isDisabled()).toBe(true)
    expect(await page.getByRole('group', { name: 'Edit line' }).count()).toBe(0)
  })

const setUp = async (page: Page, script: string) => {
  // Statements run one by one. The piece after the last semicolon is empty and dropped, so a
  // script has to end with one.
  for (const statement of script.split(';').slice(0, -1)) await run(page, statement)
  await button(page, 'Refresh database schema').click()
  return page
}

describe('SQLite', () => changesRows(() => openDatabase(shopScript('INTEGER'))))

describe('PostgreSQL', async () => {
  const server = await startPostgres()
  changesRows(async () =>
    setUp(await openConnection({ type: 'postgres', database: 'postgres', ...server }), shopScript('SERIAL')),
  )
})

describeWithMariadb('MariaDB', (server) => {
  changesRows(async () => {
    await (await openMysqlEngine(server)).close()
    const page = await openConnection({ type: 'mysql', database: 'shop', ...server })
    return setUp(page, shopScript('INT AUTO_INCREMENT'))
  })
})

/**
 * 6,000 rows are more than the 5,000 that a table opens with, so there's a next page and an id
 * beyond the first.
 */
const NOTES = `CREATE TABLE notes (id INTEGER PRIMARY KEY, body TEXT);
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 6000)
  INSERT INTO notes SELECT i, 'first' || char(10) || 'line ' || i FROM n`

test('what is typed outlives scrolling and other tabs, and holds the table to its rows', async () => {
  const page = await openDatabase(NOTES)
  await openTable(page, 'notes')
  // Finds 42, 420 to 429 and 4200 to 4299, 111 rows: enough to scroll the edited one out of the
  // page.
  await page.getByRole('searchbox', { name: 'Filter in results' }).fill('line 42')
  await expect.poll(() => cell(page, 1, 1).textContent()).toBe('42')
  await cell(page, 1, 2).dblclick()
  await page.keyboard.press('Control+End')
  await page.mouse.wheel(0, 3000)
  await cell(page, 1, 1).waitFor({ state: 'detached' })

  // The Enter that ends a composition saves nothing.
  await composeWord(page, 'に', 'Enter')
  // Replaces the unfinished word, so just this character is added to the note. The open editor
  // takes it although its row was scrolled away.
  await page.keyboard.insertText('日')
  await page.keyboard.press('Control+Tab')
  await page.getByRole('article', { name: 'Database overview' }).waitFor()
  await page.getByRole('tab', { name: /notes/ }).click()
  await button(page, 'Next').click()
  await page.getByText('Save or discard 1 staged edit before changing pages').waitFor()

  await button(page, 'New Row').click()
  await type(page, 'draft', 'Tab')
  await page.getByRole('radio', { name: 'Schema' }).click()
  await page.getByRole('radio', { name: 'Data' }).click()
  await page.getByText('New row draft · 1 field set').waitFor()
  await button(page, 'Save Changes').click()
  await page.getByText('Saved 1 change').waitFor()
  expect(await run(page, "SELECT id, body FROM notes WHERE body LIKE '%日'")).toEqual(['42|first\nline 42日'])

  await button(page, 'Editing').click()
  await page.getByText('Save or discard your draft new row before exiting Editing mode').waitFor()
  // Goes back to the draft instead of starting another. The first Escape undoes what was just
  // added and leaves 'draft'; the second discards the row.
  await button(page, 'New Row').click()
  await type(page, ' and more', 'Escape')
  await page.getByRole('row', { name: 'New row' }).getByText('draft', { exact: true }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByText('Discarded new row draft').waitFor()
})

test('new rows are typed one after the other, however long each insert takes', async () => {
  // The trigger counts to 3,000,000 within each insert, so there's time to type while one is under
  // way.
  const page = await openDatabase(`CREATE TABLE people (id INTEGER PRIMARY KEY, name TEXT UNIQUE, city TEXT);
    CREATE VIEW delay AS
      WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 3000000) SELECT max(i) AS i FROM n;
    CREATE TRIGGER wait AFTER INSERT ON people BEGIN SELECT i FROM delay; END`)
  await openTable(page, 'people')
  await button(page, 'New Row').click()
  for (const [text, key] of Object.entries({ Ada: 'Tab', Oslo: 'Enter', Bob: 'Tab', Rome: 'Enter' }))
    await type(page, text, key)
  // Typed while the second insert may still run, and without a key to end it: the text must
  // survive the arrival of row 2.
  await page.keyboard.insertText('Cy')
  await page.getByText('Inserted row (#2)').waitFor()
  await page.keyboard.press('Enter')
  await page.getByText('Inserted row (#3)').waitFor()
  expect(await run(page, 'SELECT name, city FROM people')).toEqual(['Ada|Oslo', 'Bob|Rome', 'Cy|null'])
})

test('a table shows what one’s own SQL has changed, once the rows that are being typed are in', async () => {
  const page = await openDatabase(`CREATE TABLE people (id INTEGER PRIMARY KEY, name TEXT, city TEXT);
    INSERT INTO people VALUES (1, 'Ada', 'Oslo')`)
  await openTable(page, 'people')
  await button(page, 'New Row').click()
  await type(page, 'Bob', 'Tab')
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.locator('.cm-focused').waitFor()
  await page.keyboard.press('Control+a')
  await page.keyboard.insertText("UPDATE people SET city = 'Rome' WHERE id = 1")
  await page.keyboard.press('Control+Enter')
  await page.getByText('Affected rows: 1').waitFor()
  await page.getByRole('tab', { name: /people/ }).click()
  await button(page, 'Save Row ↵').click()
  await page.getByText('Inserted row (#2)').waitFor()
  await type(page, 'Cy', 'Enter')
  await page.getByText('Inserted row (#3)').waitFor()
  expect(await run(page, 'SELECT name FROM people')).toEqual(['Ada', 'Bob', 'Cy'])
  // Closes the empty row that follows an insert. With no draft left, the table shows the new city.
  await page.keyboard.press('Escape')
  await expect.poll(() => cell(page, 1, 3).textContent()).toBe('Rome')
})

test('an edit that is on its way to the database can’t be discarded any more', async () => {
  const page = await openDatabase(`${NOTES};
    CREATE TRIGGER wait AFTER UPDATE ON notes BEGIN
      WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 3000000) SELECT max(i) FROM n;
    END`)
  await openTable(page, 'notes')
  await cell(page, 1, 2).dblclick()
  await type(page, 'late', 'Enter')
  // The trigger keeps the update running long enough to look at both places that could discard it,
  // the Discard button and the dialog of the closing tab.
  await button(page, 'Saving…').waitFor()
  expect(await button(page, 'Discard').isDisabled()).toBe(true)
  await page.keyboard.press('Control+w')
  await page.getByRole('dialog').getByRole('button', { name: 'Saving…', disabled: true }).waitFor()
  await page.getByText('Saved body').waitFor()
  await button(page, 'Disregard Changes').waitFor()
})

test('a pasted text keeps its lines, in a cell and in a new row, but not the break that a spreadsheet adds', async () => {
  const page = await openDatabase(
    'CREATE TABLE notes (id INTEGER PRIMARY KEY, body TEXT); INSERT INTO notes VALUES (1, 2)',
  )
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  const paste = async (text: string) => {
    await page.evaluate((text) => navigator.clipboard.writeText(text), text)
    await page.keyboard.press('Control+v')
  }
  await openTable(page, 'notes')
  await cell(page, 1, 2).dblclick()
  // A copied spreadsheet cell ends with a line break, which is dropped; a break inside a text
  // stays and is stored as '\n'.
  await paste('one cell\r\n')
  await page.keyboard.press('Enter')
  await page.getByText('Saved body').waitFor()
  await button(page, 'New Row').click()
  await paste('first\r\nsecond')
  await page.keyboard.press('Shift+Enter')
  await page.evaluate(() => navigator.clipboard.writeText('<b> &amp;\r\nfourth'))
  await page.getByRole('menuitem', { name: 'Edit' }).click()
  await page.getByRole('menuitem', { name: 'Paste' }).first().click()
  await expect.poll(() => page.locator('textarea:focus').inputValue()).toContain('fourth')
  await page.keyboard.press('Enter')
  await page.getByText('Inserted row').waitFor()
  expect(await run(page, 'SELECT body FROM notes')).toEqual(['one cell', 'first\nsecond\n<b> &amp;\nfourth'])
})

test('a double-click on a cell in Editing mode opens its editor, and no more', async () => {
  const page = await openDatabase(`CREATE TABLE bills (id INTEGER PRIMARY KEY, paid BOOLEAN);
    INSERT INTO bills VALUES (1, TRUE), (2, FALSE)`)
  await openTable(page, 'bills')
  // In this mode one click already opens the editor, so the second click of a double-click may
  // fall on it and must not choose a value.
  await button(page, 'Edit Cells').click()
  for (const row of [1, 2]) {
    await cell(page, row, 2).dblclick()
    await page.getByRole('group', { name: 'Edit paid' }).waitFor()
    await page.keyboard.press('Escape')
  }
  expect(await page.getByText(/unsaved edit/).count()).toBe(0)
})

test('a number that only another language reads stays in its cell and holds the saving until it is given up', async () => {
  const page = await openDatabase(`CREATE TABLE items (id INTEGER PRIMARY KEY, name TEXT, price REAL);
    INSERT INTO items VALUES (1, 'Bolt', 5), (2, 'Nut', 7)`)
  const stored = () => run(page, 'SELECT name, price FROM items')
  const price = page.getByRole('textbox', { name: 'price' })
  const refusal = page.getByText('Write a number like 1,234.5, not "2,5".')
  await openTable(page, 'items')
  await cell(page, 1, 2).dblclick()
  await type(page, 'Screw', 'Tab')
  await cell(page, 1, 3).click()
  // A comma with one digit after it isn't a grouping of thousands, so it's refused and not read as
  // 25.
  await page.keyboard.insertText('2,5')
  await button(page, 'Save Changes').click()
  await refusal.waitFor()
  expect(await price.inputValue()).toBe('2,5')

  await cell(page, 2, 2).click()
  await type(page, 'Pin', 'Tab')
  expect(await cell(page, 1, 3).textContent()).toBe('2,5')
  // The cell comes back into sight.
  await page.getByRole('searchbox', { name: 'Filter in results' }).fill('Nut')
  // Just one row matches 'Nut', so row 2 is now the line for a new row. The refused cell is out of
  // the grid, and Preview SQL must bring it back.
  await cell(page, 2, 1).getByText('(Auto)').waitFor()
  await button(page, 'Preview SQL').click()
  await price.press('Escape')
  await page.getByText('2 unsaved edits').waitFor()
  expect([await refusal.count(), await stored()]).toEqual([0, ['Bolt|5', 'Nut|7']])
  await cell(page, 1, 3).click()
  await type(page, '2.5', 'Enter')
  // Three cells in two rows, counted by row.
  await page.getByText('Saved 2 changes').waitFor()
  expect(await stored()).toEqual(['Screw|2.5', 'Pin|7'])

  await button(page, 'New Row').click()
  await type(page, 'Cog', 'Tab')
  await page.keyboard.insertText('2,5')
  await button(page, 'Preview SQL').click()
  await refusal.waitFor()
  await price.fill('3')
  await price.press('Enter')
  await page.getByText('Inserted row (#3)').waitFor()
})

test('a tab asks before it closes over an open cell, and the keys stay with the rows', async () => {
  const page = await openDatabase(NOTES)
  await openTable(page, 'notes')
  await page.getByRole('grid').focus()
  for (const key of ['ArrowDown', 'ArrowRight', 'F2']) await page.keyboard.press(key)
  await type(page, 'typed', 'Control+w')
  await page.getByRole('dialog').waitFor()
  await page.keyboard.press('Escape')
  await page.getByText('1 unsaved edit').waitFor()

  // The focus must return to the row that was edited, the first: one ArrowDown from there gives
  // the menu of id 2.
  await button(page, 'Discard').press('Enter')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Shift+F10')
  await page.getByRole('menu').getByText('id = 2').waitFor()
})

test('on production nothing is written before its SQL is confirmed', async () => {
  const page = await openDatabase(NOTES, { environment: 'production' })
  const written = () => run(page, "SELECT id FROM notes WHERE body = 'live'")
  await openTable(page, 'notes')
  await cell(page, 1, 2).dblclick()
  await type(page, 'live', 'Enter')
  await page.getByRole('dialog', { name: 'Confirm Production Table Updates' }).getByText("'live'").waitFor()
  // A second Enter lands on Cancel.
  await page.keyboard.press('Enter')
  await button(page, 'New Row').click()
  await type(page, 'live', 'Enter')
  await page.getByRole('dialog', { name: 'Confirm Production Row Insert' }).waitFor()
  expect(await written()).toEqual([])

  await button(page, 'Confirm & Insert to Production').click()
  await button(page, 'Save Changes').click()
  await button(page, 'Confirm & Apply to Production').click()
  await page.getByText('Saved 1 change').waitFor()
  // Row 1 is the edited one; the insert got 6001 after the 6,000 notes.
  expect(await written()).toEqual(['1', '6001'])
})

test('a table opens in the order that was saved for it, until that is cleared', async () => {
  const page = await openDatabase(NOTES, { readOnly: true })
  await openTable(page, 'notes')
  expect(await button(page, 'Edit Cells').isDisabled()).toBe(true)
  // The rows come by id already, so one click turns the order round. Id 6000 lies beyond the first
  // 5,000, so the whole table has to be sorted and not just the rows loaded.
  await page.getByRole('columnheader').first().getByRole('button').click()
  await button(page, 'Save View').click()
  // Delete closes the tab, so the next opening has to take the order from what was saved.
  await page.getByRole('tab', { name: /notes/ }).press('Delete')
  await openTable(page, 'notes')
  expect(await cell(page, 1, 1).textContent()).toBe('6000')

  await button(page, 'Clear table sort').click()
  await page.getByRole('tab', { name: /notes/ }).press('Delete')
  await openTable(page, 'notes')
  expect(await cell(page, 1, 1).textContent()).toBe('1')
})
