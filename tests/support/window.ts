import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Page } from 'playwright-core'
import type {} from '@/frontend/shell/workbench'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { browserTest, skipOnboarding } from './browser'
import { collectEnds, makeFolder, READY, startProgram } from './program'

const VIEWPORT = { width: 1400, height: 880 }
const COLOR_SCHEME = 'light'

const windowTest = browserTest.extend('shared', { scope: 'worker' }, async ({ browser }, { onCleanup }) => {
  const { atEnd, endAll } = collectEnds()
  onCleanup(endAll)
  const program = startProgram({ configFolder: makeFolder(atEnd) }, atEnd)
  const page = await browser.newPage({ viewport: VIEWPORT, colorScheme: COLOR_SCHEME })
  // A busy machine takes its time.
  page.setDefaultTimeout(90_000)
  await skipOnboarding(page)
  await page.goto(await program.waitFor(READY))
  return { page, atEnd }
})

/**
 * One program and one page for all files of a worker, because a new page costs more than most tests. Each test loads
 * it anew, without connections and preferences.
 */
export const shareWindow = () => {
  let page: Page
  let makeSharedFolder: () => string
  windowTest.beforeAll(({ shared }) => {
    page = shared.page
    makeSharedFolder = () => makeFolder(shared.atEnd)
  })

  // What one test leaves behind would answer the next one's dialogs and requests.
  windowTest.afterEach(async () => {
    page.removeAllListeners('dialog')
    await page.unrouteAll({ behavior: 'ignoreErrors' })
    await page.setViewportSize(VIEWPORT)
    await page.emulateMedia({ colorScheme: COLOR_SCHEME })
  })

  const forget = () =>
    page.evaluate(async () => {
      const { connections } = window.workbench
      for (const { id } of await connections.list()) await connections.delete(id)
      // Keeps the key that lets the page in.
      for (const key of Object.keys(localStorage))
        if (key.startsWith('vorlund.')) localStorage.removeItem(key)
      // Or the home view would change with the season.
      localStorage.setItem('vorlund.homeBackground.v1', '{"autoSeasonalHolidays":false}')
    })

  /** The home view, as it is after the welcome. */
  const openWindow = async (): Promise<Page> => {
    await forget()
    await page.reload()
    await page.getByText('100% Local · Zero Telemetry').waitFor()
    // It comes with the shortcuts of its entries.
    await page.getByRole('menuitem', { name: 'File' }).waitFor()
    return page
  }

  /** The connection "Shop", opened from the sidebar. */
  const openConnection = async (profile: Omit<ConnectionProfileInput, 'name'>): Promise<Page> => {
    await forget()
    await page.evaluate((profile) => window.workbench.connections.save({ name: 'Shop', ...profile }), profile)
    await page.reload()
    const hub = page.getByRole('navigation', { name: 'Workspace' })
    await hub.getByRole('button', { name: 'Shop', exact: true }).click()
    await page.getByRole('tab', { name: 'Overview' }).waitFor()
    // The sidebar loads separately from the overview, which names the same tables.
    await page.getByPlaceholder('Filter objects…').waitFor()
    return page
  }

  /** A SQLite database made by the given script. */
  const openDatabase = (script: string, profile: Partial<ConnectionProfileInput> = {}): Promise<Page> => {
    const filePath = join(makeSharedFolder(), 'shop.db')
    new Database(filePath).exec(script).close()
    return openConnection({ type: 'sqlite', filePath, ...profile })
  }

  return { openWindow, openConnection, openDatabase }
}
