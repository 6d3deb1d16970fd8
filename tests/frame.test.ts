/*
 * Checks the frame around the tools: command palette, tabs, sidebar, title bar, settings and the
 * handling of double-clicks and held keys. Tests that need data open a database with twelve small
 * tables; the others start from a plain window. Several record events inside the page and read the
 * record afterwards, since the point is often that something did not happen. Where focus or tabs
 * change with a delay, the tests poll instead of reading once.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openWindow, openDatabase } = shareWindow()

/**
 * Makes t10 to t21 with one row each. Two digits throughout keep any name from being the beginning
 * of another, so a search for "t17" finds one table.
 */
const TABLES = Array.from(
  { length: 12 },
  (_, at) => `CREATE TABLE t${at + 10} (id); INSERT INTO t${at + 10} VALUES (1);`,
).join('')

/**
 * Enter runs the entry selected for the typed text. Without a match nothing runs and the palette
 * stays open, which the first test relies on.
 */
const runCommand = async (page: Page, typed: string) => {
  await page.keyboard.press('Control+k')
  await page.keyboard.type(typed)
  await page.keyboard.press('Enter')
}

const chooseSetting = async (page: Page, name: string) => {
  await page.getByRole('button', { name: 'App Settings' }).click()
  await page.getByRole('menuitem', { name }).click()
}

/**
 * Gives no name when the focused element has no aria-label, so callers that expect one fail rather
 * than pass by chance.
 */
const focusedName = (page: Page) => page.evaluate(() => document.activeElement?.ariaLabel)

test('the palette reaches tables, hand-offs and dialogs from the keyboard', async () => {
  const page = await openDatabase(TABLES)
  const palette = page.getByRole('dialog', { name: 'Command palette' })
  await runCommand(page, 'no such thing')
  await palette.getByText('No matching tables, connections, or commands.').waitFor()
  await page.mouse.click(5, 600)
  await palette.waitFor({ state: 'detached' })

  await page.keyboard.press('Control+k')
  await page.keyboard.type('t17')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  // The selection is confirmed before Enter, which would otherwise run whatever entry happened to
  // be selected.
  await palette.getByRole('option', { name: 'Open Top 5,000: t17', selected: true }).waitFor()
  await page.keyboard.press('Enter')
  await page.getByRole('gridcell').first().waitFor()
  await runCommand(page, 'active grid')
  await page.getByRole('tab', { name: 't17 Worksheet' }).waitFor()
  // The focus follows the new tab with a delay. A name beginning with "Cell" shows that it landed
  // in the grid, ready for the arrow keys.
  await expect.poll(() => focusedName(page)).toMatch(/^Cell/)

  await runCommand(page, 'switch to visual')
  await page.getByRole('textbox', { name: 'Query title' }).waitFor()
  // The switch puts the focus on the view's container and not on a control, so the next Tab
  // reaches the first field inside it, the title.
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('view')
  await page.keyboard.press('Tab')
  expect(await focusedName(page)).toBe('Query title')

  await page.keyboard.press('Control+k')
  await palette.waitFor()
  // The same shortcut closes the palette when it is open.
  await page.keyboard.press('Control+k')
  await palette.waitFor({ state: 'detached' })
  await runCommand(page, 'role settings')
  await expect.poll(() => focusedName(page)).toBe('Developer')
})

test('a view that comes late leaves the focus in the field where the user types meanwhile', async () => {
  const page = await openDatabase(TABLES)
  // The promise's executor runs at once, so arrive is already the real resolver when the route is
  // set up. The empty function only gives the variable a value until then.
  let arrive = () => {}
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve
  })
  // Holds back the code of the editor view until arrive is called. That keeps "Loading…" on the
  // page long enough to move the focus elsewhere.
  await page.route(/SqlEditorView/, async (route) => {
    await arrival
    await route.continue()
  })
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.getByRole('main').getByText('Loading…').waitFor()
  const filter = page.getByRole('searchbox', { name: 'Filter objects…' })
  await filter.click()
  await page.keyboard.type('t')
  arrive()
  // The rest is typed only after the editor is there. Had it taken the focus, "10" would have
  // landed in the editor and the filter would still read "t".
  await page.getByRole('region', { name: 'SQL Editor' }).getByRole('textbox').waitFor()
  await page.keyboard.type('10')
  expect(await filter.inputValue()).toBe('t10')
})

test('a double-click opens a menu, and leaves it open', async () => {
  const page = await openWindow()
  for (const [role, name] of [
    ['menuitem', 'File'],
    ['button', 'App Settings'],
  ] as const) {
    await page.getByRole(role, { name }).dblclick()
    // A trial click makes all of Playwright's checks for a click but doesn't press. It proves that
    // the menu is still open and its first item can be reached, without starting anything.
    await page.getByRole('menu', { name }).getByRole('menuitem').first().click({ trial: true })
    await page.keyboard.press('Escape')
  }
})

test('a double-click makes one tab and one copy, and runs a text once', async () => {
  const page = await openDatabase(TABLES)
  const tabs = page.getByRole('tablist', { name: 'Open tabs' }).getByRole('tab')
  await page.getByRole('button', { name: 'New Dashboard' }).dblclick()
  await expect.poll(() => tabs.allTextContents()).toEqual(['Overview', 'Untitled Dashboard'])

  await page.getByRole('button', { name: 'New SQL Query tab' }).dblclick()
  const editor = page.getByRole('region', { name: 'SQL Editor' }).getByRole('textbox')
  await editor.fill('INSERT INTO t10 VALUES (2)')
  // The table starts with one row. One run of the INSERT makes two, a second run would make three,
  // and the count queried below tells them apart.
  await page.getByRole('button', { name: /^Run/ }).dblclick()
  await page.getByText('Affected rows: 1.').first().waitFor()
  await editor.fill("SELECT 'rows: ' || count(*) FROM t10")
  await page.getByRole('button', { name: /^Run/ }).click()
  await page.getByRole('gridcell', { name: 'rows: 2' }).waitFor()

  await page.getByRole('button', { name: 'New Blank Worksheet' }).dblclick()
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await page.getByRole('navigation', { name: 'Explorer' }).getByText('Untitled Worksheet').hover()
  await page.getByRole('button', { name: 'Duplicate Untitled Worksheet' }).dblclick()
  await page.getByText('Duplicated "Untitled Worksheet (Copy)"').waitFor()
  const countWorksheets = () =>
    page.evaluate(async () => {
      const [connection] = await window.workbench.connections.list()
      return (await window.workbench.worksheets.list(connection?.id ?? '')).length
    })
  // The tabs are Overview, the dashboard, the SQL query and the blank worksheet; the copy opens
  // none. The two worksheets are the saved one and its copy.
  expect([await tabs.count(), await countWorksheets()]).toEqual([4, 2])
})

test('a card that opens its item takes the rest of a double-click along', async () => {
  const page = await openDatabase(TABLES)
  await page.getByRole('button', { name: 'Open Tables Library' }).click()
  const card = page.getByRole('article', { name: 't10', exact: true })
  await card.getByRole('heading').click()
  await card.waitFor({ state: 'detached' })
  // The handle keeps the array in the page, where the listener goes on filling it. Its content is
  // read only after the second press.
  const clicks = await page.evaluateHandle(() => {
    const targets: string[] = []
    document.addEventListener('click', ({ target }) => targets.push(String(target)))
    return targets
  })
  // The heading is no control. Neither are a chart's marks, which react to clicks all the same.
  await page.getByRole('heading', { name: 't10' }).hover()
  // A click count of 2 marks this press as the second half of a double-click. The first half was
  // the click on the card, which is gone by now, so the pointer is over what the card opened.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  expect(await clicks.jsonValue()).toEqual([])
})

test('the second press of a double-click reaches nothing that the first has opened', async () => {
  const page = await openWindow()
  const pressed = await page.evaluate(() => {
    const presses: string[] = []
    const [opener, opened] = ['opener', 'opened'].map((name) => {
      const button = document.body.appendChild(document.createElement('button'))
      button.addEventListener('pointerdown', () => presses.push(name))
      return button
    })
    // Plays two presses on the first button and then one on the second. The press count serves as
    // the detail of mousedown: 1, then 2, and 2 again for the third press, because its pointerdown
    // never reached the listener.
    for (const button of [opener, opener, opened]) {
      button?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
      button?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, detail: presses.length }))
    }
    return presses
  })
  // The opener may get both presses of a double-click; the other button gets nothing of the
  // series.
  expect(pressed).toEqual(['opener', 'opener'])
})

test.each(['Enter', 'Space', 'Escape'])(
  'a held %s reaches nothing that its press has opened',
  async (key) => {
    const page = await openWindow()
    const answers = await page.evaluateHandle(() => {
      const answers: string[] = []
      const [opener, question] = [1, 2].map(() => document.body.appendChild(document.createElement('button')))
      // Moves the focus during the first keydown, so the repeats and the final keyup are aimed at
      // the second button.
      opener?.addEventListener('keydown', () => question?.focus())
      for (const type of ['keydown', 'click']) question?.addEventListener(type, () => answers.push(type))
      opener?.focus()
      return answers
    })
    // Playwright marks every further down of a key that is still held as a repeat. The opener gets
    // the first of the three, and the two repeats must not get through to the question. The keyup
    // matters as well, since releasing Space is what clicks a button.
    for (let repeats = 0; repeats < 3; repeats++) await page.keyboard.down(key)
    await page.keyboard.up(key)
    expect(await answers.jsonValue()).toEqual([])
    await page.keyboard.press(key)
    // A fresh press works as usual, so the block ends with the release. Escape doesn't click a
    // button and leaves only its keydown.
    expect(await answers.jsonValue()).toEqual(key === 'Escape' ? ['keydown'] : ['keydown', 'click'])
  },
)

test('quick clicks close one tab after the other, and press nothing else', async () => {
  const page = await openDatabase(TABLES)
  const tabs = page.getByRole('tablist', { name: 'Open tabs' }).getByRole('tab')
  // Starts with the Overview tab alone and adds four, up to five. Each tab is awaited before the
  // next click.
  for (let count = 2; count < 6; count++) {
    await page.getByRole('button', { name: 'New SQL Query' }).click()
    await expect.poll(() => tabs.count()).toBe(count)
  }
  // The cross is no descendant of the tab but sits beside it, so the search goes through the
  // common parent.
  const cross = tabs.nth(1).locator('..').locator('[data-series]')
  await cross.hover()
  // The pointer stays where it is while the tabs move up, so each press meets the cross of the
  // next tab. The rising count makes the presses one quick series, as a browser would report it.
  // All three must work: five tabs less three leaves two.
  for (const clickCount of [1, 2, 3]) {
    await page.mouse.down({ clickCount })
    await page.mouse.up({ clickCount })
  }
  await expect.poll(() => tabs.count()).toBe(2)
})

test('a role or a switch hides tools and their tabs, which come back with it', async () => {
  const page = await openDatabase(TABLES)
  await runCommand(page, 'new sql query')
  const sqlTab = page.getByRole('tab', { name: /Query/ })
  await sqlTab.waitFor()
  await chooseSetting(page, 'Workspace Role Settings…')
  const popover = page.getByRole('dialog', { name: 'Workspace Role' })
  await popover.getByRole('button', { name: 'Customize visible tools' }).click()
  await popover.getByRole('checkbox', { name: 'SQL Editor' }).uncheck()
  // The tab is only hidden. Choosing the Developer role below drops the customization, and the
  // same tab returns without being opened again.
  await sqlTab.waitFor({ state: 'detached' })
  await page.getByRole('img', { name: 'Customized role settings' }).waitFor()
  await popover.getByRole('radio', { name: 'Developer' }).click()
  await sqlTab.waitFor()

  // Home moves from the Developer radio to the first role in the group and chooses it, which the
  // focused name confirms after the popover has closed.
  await page.keyboard.press('Home')
  await page.getByRole('button', { name: 'Wallboard Kiosk' }).waitFor({ state: 'detached' })
  await page.keyboard.press('Escape')
  expect(await focusedName(page)).toBe('Database Administrator (active — click to customize)')
})

test("the rail's flyouts list the top items, stay while filtered, and lead back to the sidebar", async () => {
  const page = await openDatabase(TABLES)
  await page.getByRole('button', { name: 'Collapse sidebar' }).click()
  const tables = page
    .getByRole('navigation', { name: 'Collapsed sidebar' })
    .getByRole('button', { name: 'Tables (12)' })
  const flyout = page.getByRole('dialog', { name: 'Tables' })
  await tables.hover()
  await flyout.getByPlaceholder('Filter Tables…').fill('t15')
  await page.mouse.move(900, 600)
  // Gives the flyout time to close, now that the pointer has left it. With text in its filter it
  // has to stay, or the click that follows finds nothing.
  await page.waitForTimeout(300)
  await flyout.getByRole('menuitem', { name: 't15' }).click()
  await page.getByRole('tab', { name: 't15', selected: true }).waitFor()

  await tables.hover()
  await flyout.getByRole('menuitem', { name: 'All 12 Tables' }).waitFor()
  // Opening t15 has moved it to the top of the list, and the filter text of the last visit is
  // gone.
  expect(await flyout.getByRole('menuitem').first().textContent()).toContain('t15')
  await page.keyboard.press('Escape')
  await flyout.waitFor({ state: 'detached' })
  // The pointer has to leave the button first, as only entering it anew opens the flyout.
  await page.mouse.move(900, 600)
  await tables.hover()
  await flyout.getByRole('menuitem', { name: 'Expand sidebar' }).click()
  await page.getByRole('complementary', { name: 'Sidebar' }).getByText('t15').waitFor()
})

test('About keeps the greeting name and the preview switches', async () => {
  const page = await openWindow()
  await chooseSetting(page, 'Early-Access Labs…')
  const about = page.getByRole('dialog', { name: 'Tessarel' })
  await about.getByRole('switch', { name: 'Enable Early-Access Labs' }).check()
  await page.getByText('Early-Access Labs enabled.').waitFor()
  // A tool that doesn't exist can't be switched on.
  expect(await about.getByRole('switch', { name: 'Schema & Result Diff' }).isDisabled()).toBe(true)
  expect(await about.getByText('Not available yet').count()).toBe(3)
  await about.getByRole('tab', { name: 'Overview' }).click()
  // The spaces around the name are dropped before it is stored, as the message and the greeting
  // show.
  await about.getByLabel('Home Greeting Name').fill(' Sam  ')
  await page.keyboard.press('Enter')
  await page.getByText('Greeting name set to "Sam".').waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('heading', { name: /^Good \w+, Sam/ }).waitFor()
})

test('the update check tells of a failure, and of a new release when asked again', async () => {
  const page = await openWindow()
  await page.evaluate(() => {
    const { app } = window.workbench
    // The first call replaces the function and then throws, in that order, so the first check
    // fails and "Check Again" gets the answer with a release.
    app.checkForUpdates = async () => {
      app.checkForUpdates = async () => ({
        ok: true,
        updateAvailable: true,
        currentVersion: '1',
        latestVersion: '2',
        releaseNotes: ['Faster grids'],
        checkedAt: '',
        downloadUrl: 'https://tessarel.example',
        downloadLabel: 'Open Download Page',
      })
      throw new Error('No network')
    }
  })
  await chooseSetting(page, 'Check for Updates…')
  const dialog = page.getByRole('dialog', { name: 'Check for Updates' })
  await dialog.getByText('No network').waitFor()
  await dialog.getByRole('button', { name: 'Check Again' }).click()
  await dialog.getByText('Tessarel v2 is available!').waitFor()
  await dialog.getByText('Faster grids').waitFor()
})

test('in the least window, even at twice its size, the title bar holds all its controls side by side', async () => {
  const page = await openWindow()
  // The width of 512 is half of 1024, which is what remains for the layout of the least window at
  // twice the size.
  for (const width of [1024, 640, 512]) {
    await page.setViewportSize({ width, height: 680 })
    const edges = await page
      .locator('#root header')
      .first()
      .locator('button:visible')
      .evaluateAll((buttons) =>
        buttons.map((button) => button.getBoundingClientRect()).flatMap(({ left, right }) => [left, right]),
      )
    // Guards against an empty pass: without enough visible buttons the sorted comparison would
    // hold for nothing. Twenty edges are ten buttons.
    expect(edges.length).toBeGreaterThanOrEqual(20)
    // The list has left and right of each button in document order. It equals its sorted form only
    // if no button overlaps the next: 0, 40, 36, 70 would sort to 0, 36, 40, 70 and fail. The
    // width at the end also catches a button that sticks out on the right. The comparator is
    // needed because the default order compares numbers as text.
    expect([...edges, width]).toEqual([...edges, width].toSorted((a, b) => a - b))
  }
})

test('beside the assistant, in the least window, charts and dashboards keep all their tools', async () => {
  const page = await openWindow()
  await page.setViewportSize({ width: 1024, height: 680 })
  await page.getByRole('button', { name: 'Open ZozorUD' }).first().click()
  await page.getByPlaceholder('Filter objects…').waitFor()
  await chooseSetting(page, 'AI Query Assistant')
  const assistant = page.getByRole('complementary', { name: 'Query Assistant' })
  for (const [item, toolbar] of [
    ['Monthly Revenue Trend', 'Insight'],
    ['ZozorUD Executive Dashboard', 'Dashboard'],
  ] as const) {
    await page.getByRole('button', { name: item }).first().dblclick()
    const exporting = page
      .getByRole('toolbar', { name: toolbar, exact: true })
      .getByRole('button', { name: 'Export', exact: true })
    await exporting.waitFor()
    const [button, panel] = await Promise.all([exporting.boundingBox(), assistant.boundingBox()])
    // The fallbacks make a missing box fail the test: without the button the left side is
    // infinite, without the panel the right side is 0.
    expect((button?.x ?? Infinity) + (button?.width ?? 0)).toBeLessThan(panel?.x ?? 0)
  }
})
