import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { Desktop, DesktopEvents } from '@/desktop/desktop'
import { startDesktop } from '@/desktop/startDesktop'
import { shareBrowser, skipOnboarding } from './support/browser'
import { collectEnds, makeFolder } from './support/program'

const browser = shareBrowser()

const ICONS = fileURLToPath(new URL('../assets/icons/', import.meta.url))

const { atEnd, endAll } = collectEnds()
afterAll(endAll)

/** The shell alone, in this process, with its page in a browser that the tests drive. */
let desktop: Desktop
let page: Page

beforeAll(async () => {
  atEnd(() => {
    vi.unstubAllEnvs()
    vi.restoreAllMocks()
  })
  vi.stubEnv('TESSAREL_WINDOW', 'none')
  const printed = vi.spyOn(console, 'log').mockImplementation(() => {})
  const events = {
    windowLoaded: vi.fn(),
    windowClosed: vi.fn(),
    secondLaunch: vi.fn(),
    openUrl: vi.fn(),
    beforeQuit: vi.fn(async () => {}),
    ended: vi.fn(),
  } satisfies DesktopEvents
  const started = await startDesktop({
    browser: process.env.TESSAREL_BROWSER ?? '',
    dataFolder: makeFolder(atEnd),
    pageFolder: fileURLToPath(new URL('../dist/page', import.meta.url)),
    events,
    onRequest: () => Promise.reject(new Error('No back end stands behind this shell.')),
  })
  if (!started) throw new Error('Another instance runs.')
  desktop = started
  atEnd(async () => {
    desktop.quit()
    await vi.waitUntil(() => events.ended.mock.lastCall, 20_000)
  })
  await desktop.openWindow()
  const context = await browser().newContext({ permissions: ['clipboard-read', 'clipboard-write'] })
  page = await context.newPage()
  await skipOnboarding(page)
  await page.goto(String(printed.mock.lastCall).replace(/.* /, ''))
  await vi.waitUntil(() => events.windowLoaded.mock.lastCall, 20_000)
})

test('the page draws the file dialogs over the real folders', async () => {
  const folder = makeFolder()
  writeFileSync(join(folder, 'sales.csv'), 'a,b')
  writeFileSync(join(folder, 'notes.txt'), '')
  const filters = [{ name: 'CSV', extensions: ['csv'] }]

  const picked = desktop.pickFile({ title: 'Open a table', defaultPath: folder, filters })
  await page.getByText('sales.csv').dblclick()
  expect(await picked).toBe(join(folder, 'sales.csv'))

  const saved = desktop.pickSavePath({ title: 'Export', defaultPath: join(folder, 'orders.csv'), filters })
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  expect(await saved).toBe(join(folder, 'orders.csv'))

  const cancelled = desktop.pickFile({ title: 'Open a table', defaultPath: folder })
  await page.getByText('notes.txt').waitFor()
  await page.keyboard.press('Escape')
  expect(await cancelled).toBeNull()
})

test('text, HTML and pictures reach the clipboard', async () => {
  await desktop.writeClipboard({ text: 'a\tb', html: '<table><tr><td>a</td></tr></table>' })
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('a\tb')
  const png = (await page.screenshot()).toString('base64')
  await desktop.writeClipboard({ png })
  const types = await page.evaluate(async () =>
    (await navigator.clipboard.read()).flatMap((item) => item.types),
  )
  expect(types).toEqual(['image/png'])
})

test('the icon and full screen change as asked', async () => {
  const icon = page.locator('link[rel=icon]')
  const before = await icon.getAttribute('href')
  await desktop.window?.setIcon(`${ICONS}icon-aurelin-gold.svg`)
  await expect.poll(() => icon.getAttribute('href')).toMatch(/^data:image\/svg\+xml/)
  expect(before).not.toMatch(/^data:/)

  await page.mouse.click(5, 5)
  expect(await desktop.window?.setFullScreen(true)).toBe(true)
  expect(await page.evaluate(() => document.fullscreenElement !== null)).toBe(true)
  expect(await desktop.window?.setFullScreen(false)).toBe(false)
})

// The last one, because it closes the page.
test('a task that the page was given fails when the page goes', async () => {
  const picked = desktop.pickFile({ title: 'Open a table' })
  picked.catch(() => {})
  await page.getByText('Open a table').waitFor()
  await page.close()
  await expect(picked).rejects.toThrow('The window has closed.')
})
