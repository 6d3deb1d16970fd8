/*
 * Covers the library, where tables, saved queries and worksheets are searched, selected, grouped
 * and deleted. Small helpers find an item, a button of the main area or the names within a
 * section, and the tests combine them into longer sessions. Selection is the state that carries
 * over from step to step: it has to survive a closed menu, shrink when an item is deleted and feed
 * the actions on several items. The messages that the page shows after an action mark the point
 * from which the next step may go on.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

const item = (page: Page, name: string) => page.getByRole('article', { name, exact: true })
/**
 * Limited to the main area, so that buttons of the same name in the explorer don't interfere. The
 * exact match keeps "Delete" apart from "Confirm Delete (2)".
 */
const button = (page: Page, name: string) => page.getByRole('main').getByRole('button', { name, exact: true })
/**
 * Reads the names once, in the order of the page and without a retry, so a caller has to wait for
 * the section to be ready first.
 */
const namesIn = (page: Page, section: string) =>
  page
    .getByRole('region', { name: section, exact: true })
    .getByRole('article')
    .evaluateAll((items) => items.map(({ ariaLabel }) => ariaLabel))

test('tables are searched, put into a group by hand and by dragging, and the group survives its deletion', async () => {
  const page = await openDatabase(`
    CREATE TABLE Customers (id INTEGER PRIMARY KEY, nickname TEXT);
    CREATE TABLE Orders (id INTEGER PRIMARY KEY);
    CREATE TABLE "Order Details" (id INTEGER PRIMARY KEY);
    CREATE TABLE AuditLog (id INTEGER)`)
  await page.getByRole('button', { name: '4 in Tables' }).click()
  await item(page, 'Orders').waitFor()
  // This section exists before any group is made by hand. It takes in the two tables whose names
  // share "Order" and leaves out Customers and AuditLog.
  expect(await namesIn(page, 'Order & Related')).toEqual(['Order Details', 'Orders'])

  await page.keyboard.press('/')
  // No table is called anything like this. Only the column nickname of Customers contains it, so
  // the search has to look into columns as well.
  await page.keyboard.type('nick')
  await item(page, 'Orders').waitFor({ state: 'detached' })
  expect(await page.getByRole('article').count()).toBe(1)
  await page.keyboard.press('Escape')

  await item(page, 'Order Details').click({ modifiers: ['Control'] })
  // Shift extends the selection from the item clicked before. The range covers Order Details,
  // Orders and AuditLog, which makes the 3 that are counted below.
  await item(page, 'AuditLog').click({ modifiers: ['Shift'] })
  await button(page, 'Move to Group').click()
  // Closes the menu and nothing else. The count that follows shows that the selection has not been
  // cleared along with it.
  await page.keyboard.press('Escape')
  await page.getByText('3 selected').waitFor()
  await button(page, 'New Group').click()
  await page.getByLabel('Group Name').fill('Sales')
  await page.keyboard.press('Enter')
  await page.getByText('Created "Sales" with 3 items').waitFor()

  // The 1 is Customers, the one table that did not go into Sales.
  await item(page, 'AuditLog').dragTo(button(page, 'Ungrouped (1)'))
  await page.getByText('Removed 1 item from group').waitFor()
  // Dropping onto an item instead of a heading puts the dragged table into the group of that item.
  await item(page, 'Customers').dragTo(item(page, 'Orders'))
  await page.getByText('Moved 1 item to "Sales"').waitFor()

  await button(page, 'Manage group Sales').click()
  await page.getByRole('menuitem', { name: 'Delete Group' }).click()
  await page.getByText('Deleted group “Sales” · 3 items returned to Ungrouped').waitFor()
  await page.getByRole('button', { name: 'Undo' }).click()
  await page.getByText('Restored group "Sales"').waitFor()
  // Undo has to bring back the members together with the name: AuditLog was dragged out and
  // Customers dragged in, so three remain.
  expect(await namesIn(page, 'Sales')).toEqual(['Customers', 'Order Details', 'Orders'])

  await item(page, 'Order Details').getByRole('button', { name: 'New Query' }).click()
  await page.getByText('FROM "Order Details"').waitFor()
})

test('a query that wipes a table is only offered for review, and what is deleted leaves the selection', async () => {
  const page = await openDatabase('CREATE TABLE Orders (id INTEGER)')
  await page.evaluate(async () => {
    const connectionId = (await window.workbench.connections.list())[0]?.id ?? ''
    for (const [name, sql] of Object.entries({
      Wipe: 'DELETE FROM Orders',
      All: 'SELECT 1',
      Few: 'SELECT 2',
    })) {
      await window.workbench.savedQueries.save({ connectionId, name, sql, kind: 'sql' })
    }
  })
  // The queries were saved past the page, directly through the program, and the reload makes the
  // page read them.
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  await page.getByRole('button', { name: '3 in Saved Queries' }).click()
  await item(page, 'Wipe').getByRole('button', { name: 'Review' }).waitFor()
  expect(await item(page, 'Wipe').getByRole('button', { name: 'Run' }).count()).toBe(0)

  for (const name of ['Wipe', 'All', 'Few'])
    await item(page, name).getByRole('button', { name: 'Select item' }).click()
  await item(page, 'Wipe').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Delete Saved Query' }).click()
  // The search is narrowed to the group of the confirmation, since "Delete" would also match the
  // entry "Delete Saved Query".
  await page.getByRole('group').getByRole('menuitem', { name: 'Delete' }).click()
  // Wipe was selected too when it was deleted from its menu. If it stayed in the selection, the
  // count here and in the confirmation would be 3.
  await page.getByText('2 selected').waitFor()
  await button(page, 'Delete').click()
  await button(page, 'Confirm Delete (2)').click()
  await page.getByText('Deleted 2 items').waitFor()
  await page.getByText('No saved queries in this workspace yet').waitFor()
})

test('the explorer hands over its search and its new group; of a long list only what is in sight is drawn', async () => {
  // The numbers run from 1000 to 1499, all with four digits, so sorting by name equals sorting by
  // number and T1499 is the last.
  const tables = Array.from({ length: 500 }, (_, at) => `CREATE TABLE T${at + 1000} (id INTEGER);`)
  // One transaction for all tables. Otherwise SQLite would commit each of the 500 statements
  // separately.
  const page = await openDatabase(`BEGIN; ${tables.join('')} COMMIT`)
  await page.getByRole('button', { name: 'All 500 Tables' }).click()
  // The wheel acts at the position of the pointer, which therefore has to be over the list.
  await item(page, 'T1000').hover()
  await page.mouse.wheel(0, 100_000)
  await item(page, 'T1499').waitFor()
  expect(await page.getByRole('article').count()).toBeLessThan(40)

  await page.getByRole('searchbox', { name: 'Filter objects…' }).fill('t1234')
  await page.getByRole('button', { name: 'Search “t1234” in Library' }).click()
  await item(page, 'T1234').waitFor()
  expect(await page.getByRole('searchbox', { name: 'Search library' }).inputValue()).toBe('t1234')

  await page
    .getByRole('navigation', { name: 'Matches' })
    .getByRole('button', { name: 'T1234' })
    .click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Move to Group' }).click()
  await page.getByRole('menuitem', { name: '+ New Group…' }).click()
  await page.getByText('Assign 1 selected table to “this group”').waitFor()
})

test('a worksheet that is open with unsaved changes is not deleted without a question', async () => {
  const page = await openDatabase('')
  await page.getByRole('button', { name: 'Create first worksheet' }).click()
  await page.getByRole('gridcell').first().click()
  await page.keyboard.press('Control+s')
  await page.getByText('Saved "Untitled Worksheet" to Worksheets').waitFor()
  // Typed after the save, so the 42 exists only in the open worksheet. The line break completes
  // the entry in the cell.
  await page.keyboard.type('42\n')

  await page.getByRole('button', { name: '1 in Worksheets' }).click()
  await item(page, 'Untitled Worksheet').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Delete Worksheet' }).click()
  await page.getByRole('menuitem', { name: 'Cancel' }).click()
  await page.keyboard.press('Escape')
  await item(page, 'Untitled Worksheet').getByRole('button', { name: 'Select item' }).click()
  await button(page, 'Delete').click()
  await button(page, 'Confirm Delete (1)').click()
  // Deleting through the selection asks once more even after its own confirmation. Cancelling here
  // must keep both the worksheet and the unsaved 42, which the last line looks for.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click()
  await button(page, 'Clear (Esc)').click()
  await item(page, 'Untitled Worksheet').click()
  await page.getByRole('gridcell', { name: '42' }).waitFor()
})
