/*
 * Exercises the SQL editor with real key presses: suggestions, parameters, transactions, guarded
 * statements, undo, focus and long result lists. Most tests begin with openEditor, which seeds
 * three orders and returns once the editor has the focus, so keys sent to the page arrive in it.
 * From there write replaces the text, a shortcut runs it, and the outcome is read from result
 * buttons, whose labels give the number of the result and its row count. The tests share one
 * window, and one of them relies on opening a database again to load the page anew. A Postgres
 * server is used for a long script.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { startPostgres } from '@/providers/testing/startPostgres'
import { shareWindow } from './support/window'

const { openDatabase, openConnection } = shareWindow()

const openEditor = async () => {
  const page = await openDatabase(`
    CREATE TABLE Orders (id INTEGER PRIMARY KEY, Customer TEXT, Total REAL);
    INSERT INTO Orders VALUES (1, 'Ann', 10), (2, 'Bob', 20), (3, 'Ann', 30)`)
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.locator('.cm-focused').waitFor()
  return page
}

const textOf = (page: Page) => page.locator('.cm-content').innerText()
/**
 * Replaces the whole text in one input event, without a key press per character, so suggestions
 * and bracket handling don't interfere as they could with keyboard.type. The focus stays in the
 * editor with the cursor at the end, which callers rely on.
 */
const write = async (page: Page, sql: string) => {
  await page.locator('.cm-content').click()
  await page.keyboard.press('Control+a')
  await page.keyboard.insertText(sql)
}

test('a query is written with suggestions and runs with the values it asks for', async () => {
  const page = await openEditor()
  await page.keyboard.type('SELECT * FROM Ord')
  // Tab accepts a suggestion only once one is selected, so the test waits for that before pressing
  // it.
  await page.getByRole('option', { name: /^Orders/, selected: true }).waitFor()
  // The open suggestion list must not make the page itself scrollable.
  expect(await page.evaluate(() => document.body.scrollHeight - innerHeight)).toBe(0)
  await page.keyboard.press('Tab')
  await page.keyboard.type(' WHERE Customer = :customer')
  expect(await textOf(page)).toBe('SELECT * FROM Orders WHERE Customer = :customer')

  await page.keyboard.press('Control+Enter')
  await page.getByRole('textbox', { name: ':customer' }).fill('1,000')
  await page.getByText('For the number 1000, switch the type to Number.').waitFor()
  await page.getByRole('textbox', { name: ':customer' }).fill('Ann')
  await page.getByRole('button', { name: 'Preview resolved SQL' }).click()
  await page.getByText("WHERE Customer = 'Ann'").waitFor()
  await page.getByRole('textbox', { name: ':customer' }).press('Enter')
  // Two of the three orders belong to Ann. Had the value not been bound, the count would differ.
  await page.getByRole('button', { name: 'Result 1 (2)' }).waitFor()
})

test('a transaction that one tab begins is in sight in the others, until one of them ends it', async () => {
  const page = await openEditor()
  const run = async (sql: string) => {
    await write(page, sql)
    await page.keyboard.press('Control+Enter')
  }
  await run('BEGIN')
  await page.getByText('Open transaction').waitFor()
  await page.getByRole('button', { name: /New SQL Query tab/ }).click()
  // Runs in the second tab while BEGIN was run in the first. The message about the missing commit
  // shows that both share the transaction, and ROLLBACK from here ends it for both.
  await run('UPDATE Orders SET Total = 5 WHERE id = 1')
  await page.getByText('Affected rows: 1, not committed yet').waitFor()
  await run('DELETE FROM Orders')
  await page.getByRole('dialog').getByText('Open transaction').waitFor()
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await run('ROLLBACK')
  await page.getByText('Open transaction').waitFor({ state: 'hidden' })
})

test('what is typed at once after a new tab is asked for arrives there, however late the editor comes', async () => {
  const page = await openDatabase('')
  let bringEditor = () => {}
  // The executor runs at once, so bringEditor is already the resolver when the route is set up.
  // Until it is called, the request for the editor's script is held back.
  const isAwaited = new Promise<void>((resolve) => {
    bringEditor = resolve
  })
  await page.route(/SqlEditorView.*js/, async (route) => {
    await isAwaited
    await route.continue()
  })
  // The first opening only provided the page to attach the route to. This one loads it again, so
  // that the script is requested through the route.
  await openDatabase('')
  await page.keyboard.press('Control+t')
  await page.keyboard.type('SELECT 0')
  await page.keyboard.press('Control+t')
  await page.keyboard.type('SELECT 2')
  // Typed before any editor exists: the cursor goes before the 2 and the 1 lands there, giving
  // SELECT 12, which Control+Enter runs. Tab must leave no trace in the text.
  await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('Tab')
  await page.keyboard.type('1')
  await page.keyboard.press('Control+Enter')
  bringEditor()
  await page.locator('.cm-focused').waitFor()
  // The cursor has to be kept between 1 and 2 when the editor takes over, so the 0 makes it 102.
  // The result is still 12, since the run belongs to the text as it was when the keys were
  // pressed.
  await page.keyboard.type('0')
  expect(await textOf(page)).toBe('SELECT 102')
  await page.getByRole('gridcell', { name: '12', exact: true }).waitFor()
  await page.keyboard.press('Control+Shift+Tab')
  // The first tab kept its own text and cursor: 5 goes after the 0.
  await page.keyboard.type('5')
  expect(await textOf(page)).toBe('SELECT 05')

  for (const sql of ['SELECT 3', 'SELECT 4']) {
    await page.keyboard.press('Control+k')
    await page.keyboard.type('New SQL Query Tab')
    await page.getByRole('option', { name: /^New SQL Query Tab/, selected: true }).waitFor()
    await page.keyboard.press('Enter')
    // There is no wait between Enter and typing, so the first letters would be lost if the new tab
    // took the focus late.
    await page.keyboard.type(sql)
    expect(await textOf(page)).toBe(sql)
  }
})

test('a DROP runs only once it is confirmed, and Escape is no answer', async () => {
  const page = await openEditor()
  await write(page, 'DROP TABLE Orders')
  await page.keyboard.press('F5')
  const question = page.getByRole('dialog', { name: 'Destructive Query Guardrail' })
  await question.waitFor()
  // Neither key may answer the question: Escape must not close it, and Enter must not confirm by
  // way of a focused button. The three rows found after Cancel prove that the table survived.
  await page.keyboard.press('Escape')
  await page.keyboard.press('Enter')
  expect(await question.isVisible()).toBe(true)
  await question.getByRole('button', { name: 'Cancel' }).click()

  await write(page, 'SELECT * FROM Orders')
  await page.keyboard.press('F5')
  await page.getByRole('button', { name: 'Result 1 (3)' }).waitFor()
  await write(page, 'DROP TABLE Orders')
  await page.keyboard.press('F5')
  await question.getByRole('button', { name: 'Run Destructive Query' }).click()
  await page.getByText('Statement completed successfully.').waitFor()
  await write(page, 'SELECT * FROM Orders')
  await page.keyboard.press('F5')
  await page.getByRole('alert').getByText('no such table: Orders').waitFor()
})

test('the question before a DROP holds the whole text, and a copy of it is exact', async () => {
  const page = await openEditor()
  // The text has what a display tends to alter: a Unicode line separator, an empty line and a
  // remark of 14,000 characters. The DROP comes last, where a shortened view would hide it.
  const sql = `-- one\u2028two\n\n-- ${'a long remark '.repeat(1000)}\nDROP TABLE Orders`
  await write(page, sql)
  await page.keyboard.press('F5')
  const shown = page.getByRole('figure', { name: 'SQL' })
  const copy = await shown.evaluate((figure) => {
    getSelection()?.selectAllChildren(figure)
    return String(getSelection())
  })
  expect(copy).toBe(sql)
  await page.getByRole('button', { name: 'Cancel' }).click()
})

test('each text has a history of its own, and only what is typed counts as a change', async () => {
  const page = await openEditor()
  // At once: a pause between two keys makes two steps of the history.
  await page.keyboard.insertText('SELECT 1')
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.waitForFunction(() => document.querySelector('.cm-content')?.textContent === '')
  // Undo in the fresh text must not bring back SELECT 1 from the other tab. Nor may it mark this
  // tab as unsaved, as the list of tabs below shows.
  await page.keyboard.press('Control+z')
  expect((await textOf(page)).trim()).toBe('')

  const tabs = page.getByRole('tablist', { name: 'Open tabs' }).getByRole('tab')
  expect(await tabs.allInnerTexts()).toEqual([
    'Overview',
    expect.stringContaining('unsaved'),
    expect.not.stringContaining('unsaved'),
  ])
  await tabs.nth(1).click()
  await page.getByText('SELECT 1').waitFor()
  // Back in the first tab its history is still there, and one undo removes the whole insertion.
  await page.keyboard.press('Control+z')
  expect((await textOf(page)).trim()).toBe('')
})

test('typing replaces a selection, a bracket goes around it, and the content policy has no objection', async () => {
  const page = await openEditor()
  await write(page, 'SELECT 1')
  // Registered before the typing, so a style or script blocked meanwhile leaves a mark on the body
  // that the last line looks for.
  await page.evaluate(() =>
    addEventListener('securitypolicyviolation', () => document.body.setAttribute('data-refused', '')),
  )
  await page.keyboard.press('Control+a')
  await page.keyboard.type('42')
  await page.keyboard.press('Control+a')
  // The bracket wraps the selected 42, which stays selected. Delete from the menu therefore
  // removes only the digits and leaves the pair, provided that opening the menu doesn't lose the
  // selection.
  await page.keyboard.type('(')
  expect(await textOf(page)).toBe('(42)')
  await page.getByRole('menuitem', { name: 'Edit' }).click()
  await page.getByRole('menuitem', { name: 'Delete', exact: true }).click()
  await expect.poll(() => textOf(page)).toBe('()')
  expect(await page.locator('[data-refused]').count()).toBe(0)
})

test('on a zoomed page the cursor goes where the pointer is', async () => {
  const page = await openEditor()
  await write(page, 'SELECT Total\nFROM Orders')
  for (let i = 0; i < 4; i++) await page.keyboard.press('Control++')
  await expect.poll(() => page.evaluate(() => document.documentElement.style.zoom)).toBe('1.75')
  const word = page.locator('.cm-line').nth(1).getByText('FROM')
  const box = await word.boundingBox()
  // The click goes to the middle of the four letters, so the cursor belongs between FR and OM. If
  // the zoom were left out of the calculation, the bar would land elsewhere.
  await word.click({ position: { x: (box?.width ?? 0) / 2, y: (box?.height ?? 0) / 2 } })
  await page.keyboard.type('|')
  expect(await textOf(page)).toBe('SELECT Total\nFR|OM Orders')
})

test('a run brings new rows, and the keys stay where they were', async () => {
  const page = await openEditor()
  await write(page, 'SELECT * FROM Orders')
  await page.keyboard.press('F5')
  await page.getByRole('button', { name: 'Filter', exact: true }).click()
  // The filter ignores case: it keeps the two rows of Ann and drops Bob. It changes the SQL, so F5
  // has to wait for that.
  await page.getByRole('searchbox', { name: 'Filter Customer' }).fill('a')
  await page.getByText('SQL updated').waitFor()
  await page.keyboard.press('F5')
  await page.getByRole('button', { name: 'Result 1 (2)' }).waitFor()
  await page.getByRole('searchbox', { name: 'Filter Customer' }).and(page.locator(':focus')).waitFor()
  await page.getByRole('gridcell').first().click()
  await page.keyboard.press('F5')
  await page.getByRole('grid').and(page.locator(':focus')).waitFor()
})

test('each run says how many rows it brought, also if they are as many as before', async () => {
  const page = await openEditor()
  await write(page, 'SELECT * FROM Orders')
  await page.keyboard.press('F5')
  const said = page.getByRole('status').getByText('3 rows')
  // A handle stays tied to this one element, unlike a locator. When it is disconnected, the
  // message was replaced and not left standing, which lets a screen reader announce the same words
  // again.
  const first = await said.elementHandle()
  await page.keyboard.press('F5')
  await expect.poll(() => first?.evaluate((element) => element.isConnected)).toBe(false)
  await said.waitFor()
})

/**
 * Awaited at the top level, so the server is up before any test of the file runs.
 */
const postgres = await startPostgres()

test('a script of hundreds of statements leaves room for what each of them brought', async () => {
  const page = await openConnection({ type: 'postgres', database: 'postgres', ...postgres })
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await write(page, `${'SET TIME ZONE 0;\n'.repeat(300)}SELECT 'Eve' AS name`)
  await page.keyboard.press('Control+Enter')
  const outcome = page.getByText('Statement completed successfully.')
  await outcome.waitFor()
  // The top edge of the message must lie within the window, although 300 statements without rows
  // come before the one result. The SELECT is statement 301, hence the name of its button.
  expect((await outcome.boundingBox())?.y).toBeLessThan(page.viewportSize()?.height ?? 0)
  await page.getByRole('button', { name: 'Result 301 (1)' }).click()
  await page.getByRole('gridcell', { name: 'Eve' }).click()
})

test('of thousands of results those in sight are drawn, and the chosen one stays in sight', async () => {
  const page = await openEditor()
  await write(page, 'SELECT 1')
  await page.evaluate(() => {
    const clipboardData = new DataTransfer()
    // Together with SELECT 1 this makes 3,000 statements. They arrive as a paste event on the
    // focused editor, after the text already there.
    clipboardData.setData('text/plain', ';SELECT 2'.repeat(2999))
    document.activeElement?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
  })
  await page.keyboard.press('Control+Enter')
  const results = page.getByRole('button', { name: /^Result \d/ })
  await results.first().hover()
  expect(await results.count()).toBeLessThan(200)
  await page.mouse.wheel(0, 1e6)
  const last = page.getByRole('button', { name: 'Result 3000 (1)' })
  await last.click()
  await page.getByRole('gridcell', { name: '2', exact: true }).waitFor()
  // Runs inside the page, so it may use only its argument and globals. It asks which element is on
  // top 9 pixels inside the button's corner. Outside the window that is null, which contains()
  // answers with false.
  const isInSight = (button: Element) => {
    const { x, y } = button.getBoundingClientRect()
    return button.contains(document.elementFromPoint(x + 9, y + 9))
  }
  await expect.poll(() => last.evaluate(isInSight)).toBe(true)
})

test('after a search, the whole text runs and not the word that was found', async () => {
  const page = await openEditor()
  await write(page, 'SELECT * FROM Orders')
  await page.keyboard.press('Control+f')
  await page.getByRole('textbox', { name: 'Find', exact: true }).fill('Orders')
  // The search selects the word it finds, and a run could take that selection for the statement.
  // Bob's cell appears only if the whole SELECT was sent.
  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  await page.keyboard.press('Control+Enter')
  await page.getByRole('gridcell', { name: 'Bob' }).waitFor()
})
