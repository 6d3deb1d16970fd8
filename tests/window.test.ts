/*
 * Drives the program's page with mouse and keyboard and checks how the window behaves: menus,
 * dialogs, shortcuts, zoom and the bridge to the back end. Each test asks openWindow for its page
 * and then works through roles and names, as a user would see them. Where a real key press can't
 * tell whether the page or the browser handled it, a test dispatches a synthetic event inside the
 * page and looks at whether it was cancelled.
 */
import { expect, test } from 'vitest'
import { REQUESTS } from '@/bridge/requests'
import { shareWindow } from './support/window'

const { openWindow } = shareWindow()

test('the window shows the home view, and its menu works by mouse and by keyboard', async () => {
  const page = await openWindow()
  expect(await page.title()).toBe('Tessarel')
  await page.getByRole('menuitem', { name: 'File' }).click()
  await page.getByRole('menuitem', { name: /Open Project…/ }).click()
  await page.getByRole('button', { name: 'Type a path' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').first().waitFor({ state: 'hidden' })
  await page.keyboard.press('Control+n')
  await page.getByRole('dialog', { name: /Connect/ }).waitFor()
})

test('Escape takes back a dialog that is still on its way, and the next one is asked for alone', async () => {
  const page = await openWindow()
  const dialogs = page.getByRole('dialog')
  // Two rounds, because each Escape must take back its own request; a dialog that arrives late
  // from either round would be counted below.
  for (const _ of [1, 2]) {
    await page.keyboard.press('Control+o')
    await page.keyboard.press('Escape')
  }
  // A count does not wait for anything, so late dialogs get half a second to show up before zero
  // means something.
  await page.waitForTimeout(500)
  expect(await dialogs.count()).toBe(0)
  await page.keyboard.press('Control+o')
  await page.getByRole('button', { name: 'Type a path' }).waitFor()
  await page.keyboard.press('Escape')
  await dialogs.first().waitFor({ state: 'hidden' })
})

test('Escape leaves a file dialog whose folder does not answer', async () => {
  const page = await openWindow()
  await page.evaluate(() => {
    // Only the folder request is swallowed; every other message goes on through the original send,
    // so the rest of the page keeps working. The mark on the body tells the test that the request
    // was really made before it presses Escape.
    const { send } = WebSocket.prototype
    WebSocket.prototype.send = function (message) {
      if (String(message).includes('shell:listFolder')) document.body.dataset.unanswered = ''
      else send.call(this, message)
    }
  })
  await page.keyboard.press('Control+o')
  await page.locator('body[data-unanswered]').waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').first().waitFor({ state: 'hidden' })
})

test('the window keeps to itself what browsers do and programs do not', async () => {
  const page = await openWindow()
  const answered = await page.evaluate(() => {
    // dispatchEvent returns false when a listener called preventDefault on a cancelable event, so
    // true here means that the page kept the browser from acting.
    const isStopped = (target: Element, event: Event) => !target.dispatchEvent(event)
    const press = (key: string, ctrlKey = false) =>
      isStopped(
        document.body,
        new KeyboardEvent('keydown', { key, ctrlKey, bubbles: true, cancelable: true }),
      )
    const openMenu = (target: Element) =>
      isStopped(target, new MouseEvent('contextmenu', { bubbles: true, cancelable: true }))
    const field = document.body.appendChild(document.createElement('input'))
    return {
      reload: press('F5'),
      windows: ['w', 'n', 't', 'o', 's', 'Tab', '1'].every((key) => press(key, true)),
      copy: press('c', true),
      menu: openMenu(document.body),
      menuOfField: openMenu(field),
    }
  })
  expect(answered).toEqual({ reload: true, windows: true, copy: false, menu: true, menuOfField: false })
})

test('no key closes or reloads the window behind a dialog', async () => {
  const page = await openWindow()
  await page.keyboard.press('Control+n')
  const name = page.getByRole('dialog').getByLabel('Connection Name')
  // The filter keeps the keys whose event nobody cancelled, so an empty list means that all four
  // were stopped, even with the focus in a text field.
  const leftToBrowser = await name.evaluate((field) =>
    ['F5', 'w', 'r', 't'].filter((key) =>
      field.dispatchEvent(
        new KeyboardEvent('keydown', { key, ctrlKey: key !== 'F5', bubbles: true, cancelable: true }),
      ),
    ),
  )
  expect(leftToBrowser).toEqual([])
})

test('a drag over a dialog marks none of its words', async () => {
  const page = await openWindow()
  await page.keyboard.press('Control+n')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('heading', { name: 'Connect to SQL Server' }).hover()
  await page.mouse.down()
  await dialog.getByText('Connection Name').hover()
  await page.mouse.up()
  expect(await page.evaluate(() => getSelection()?.toString())).toBe('')
})

test('on a zoomed page a menu opens below its title', async () => {
  const page = await openWindow()
  for (let i = 0; i < 3; i++) await page.keyboard.press('Control++')
  const title = page.getByRole('menuitem', { name: 'View' })
  await title.click()
  const below = await title.boundingBox()
  const menu = await page.getByRole('menu', { name: 'View' }).boundingBox()
  // A precision of -1 allows a difference of less than 5 pixels, which leaves room for borders and
  // rounding at this zoom.
  expect(menu?.x).toBeCloseTo(below?.x ?? 0, -1)
  expect(menu?.y).toBeGreaterThanOrEqual((below?.y ?? 0) + (below?.height ?? 0))
})

test('the page asks the back end through its bridge', async () => {
  const page = await openWindow()
  const answers = await page.evaluate(async () => {
    const { workbench } = window
    return {
      branding: await workbench.app.getBranding(),
      refused: await workbench.app.openExternal('file:///etc/passwd'),
      worksheets: await workbench.worksheets.list('c1'),
      members: Object.values(workbench).flatMap((area) => Object.keys(area)),
    }
  })
  // Extra members are allowed, but each request name in REQUESTS must be found on the bridge.
  expect(answers).toMatchObject({
    branding: { productName: 'Tessarel', storageNamespace: 'vorlund' },
    refused: { ok: false, error: 'Unsupported URL protocol: file:' },
    worksheets: [],
    members: expect.arrayContaining(Object.values(REQUESTS).flatMap((area) => Object.keys(area))),
  })
})
