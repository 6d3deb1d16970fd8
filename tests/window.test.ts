import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type {} from '@/frontend/shell/workbench'
import { shareBrowser } from './support/browser'
import { makeFolder, READY, startProgram } from './support/program'

const browser = shareBrowser()

const openWindow = async (configFolder = makeFolder()) => {
  const program = startProgram({ configFolder })
  const page = await browser().newPage({ viewport: { width: 1400, height: 880 } })
  await page.goto(await program.waitFor(READY))
  await page.getByText('100% Local · Zero Telemetry').waitFor()
  return { program, page, configFolder }
}

const theme = (page: Page) => page.locator('html').getAttribute('data-theme')

test('the window shows the home view, and its menu works by mouse and by keyboard', async () => {
  const { page } = await openWindow()
  expect(await page.title()).toBe('Tessarel')
  await page.getByRole('menuitem', { name: 'File' }).click()
  await page.getByRole('menuitem', { name: /Open Project…/ }).click()
  await page.getByRole('dialog', { name: 'Open Project' }).waitFor()
  await page.keyboard.press('Escape')
  await page.keyboard.press('Control+n')
  await page.getByRole('dialog', { name: /Connect/ }).waitFor()
})

test('the window keeps to itself what browsers do and programs do not', async () => {
  const { page } = await openWindow()
  const answered = await page.evaluate(() => {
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
  const { page } = await openWindow()
  await page.keyboard.press('Control+n')
  const name = page.getByRole('dialog').getByLabel('Connection Name')
  const leftToBrowser = await name.evaluate((field) =>
    ['F5', 'w', 'r', 't'].filter((key) =>
      field.dispatchEvent(
        new KeyboardEvent('keydown', { key, ctrlKey: key !== 'F5', bubbles: true, cancelable: true }),
      ),
    ),
  )
  expect(leftToBrowser).toEqual([])
})

test('on a zoomed page a menu opens below its title', async () => {
  const { page } = await openWindow()
  for (let i = 0; i < 3; i++) await page.keyboard.press('Control++')
  const title = page.getByRole('menuitem', { name: 'View' })
  await title.click()
  const below = await title.boundingBox()
  const menu = await page.getByRole('menu', { name: 'View' }).boundingBox()
  expect(menu?.x).toBeCloseTo(below?.x ?? 0, -1)
  expect(menu?.y).toBeGreaterThanOrEqual((below?.y ?? 0) + (below?.height ?? 0))
})

test('light and dark are kept from one start to the next', async () => {
  const { program, page, configFolder } = await openWindow()
  expect(await theme(page)).toBe('light')
  await page.getByRole('button', { name: 'Switch to dark mode' }).click()
  expect(await theme(page)).toBe('dark')

  program.interrupt()
  expect(await program.ended).toBe(0)
  await page.getByText('Tessarel has ended').waitFor()
  const restarted = startProgram({ configFolder })
  await page.goto(await restarted.waitFor(READY))
  expect(await theme(page)).toBe('dark')
})

test('the page asks the back end through its bridge', async () => {
  const { page } = await openWindow()
  const answers = await page.evaluate(async () => {
    const { workbench } = window
    return {
      branding: await workbench.app.getBranding(),
      refused: await workbench.app.openExternal('file:///etc/passwd'),
      notBuilt: await workbench.worksheets.list('c1').catch((error) => error.message),
      members: Object.values(workbench).flatMap((area) => Object.keys(area)).length,
    }
  })
  expect(answers).toMatchObject({
    branding: { productName: 'Tessarel', storageNamespace: 'vorlund' },
    refused: { ok: false, error: 'Unsupported URL protocol: file:' },
    notBuilt: 'worksheets:list is not built yet.',
    members: 117,
  })
})

test('a second launch hands its project to the first, seen from its own folder', async () => {
  const { page, configFolder } = await openWindow()
  const opened = page.evaluate(
    () => new Promise<string>((resolve) => window.workbench.project.onOpenProjectFile(resolve)),
  )
  const folder = makeFolder()
  writeFileSync(join(folder, 'report.omproj'), '{}')
  const second = startProgram({ configFolder, args: ['report.omproj'], workingDirectory: folder })
  expect(await second.ended).toBe(0)
  expect(second.printed()).toBe('')
  expect(await opened).toBe(join(folder, 'report.omproj'))
})

test('without the address that the program prints, nobody gets in', async () => {
  const { program } = await openWindow()
  const address = new URL(await program.waitFor(READY))
  const stranger = await browser().newContext()
  const page = await stranger.newPage()
  expect((await page.goto(address.origin))?.status()).toBe(403)
  expect((await page.goto(`${address.origin}/?key=wrong`))?.status()).toBe(403)
})

test("the program's own window opens and ends with it", async () => {
  const program = startProgram({ configFolder: makeFolder(), window: 'headless' })
  await program.waitFor(/The window has loaded/)
  program.interrupt()
  expect(await program.ended).toBe(0)
})
