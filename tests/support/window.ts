import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Page } from 'playwright-core'
import { beforeAll } from 'vitest'
import type {} from '@/frontend/shell/workbench'
import { shareBrowser } from './browser'
import { endWithFile, makeFolder, READY, startProgram } from './program'

/**
 * One program and one page for the tests of a file, because a new page costs more than most tests. Each test loads it
 * anew, without connections and preferences.
 */
export const shareWindow = () => {
  const browser = shareBrowser()
  const atEnd = endWithFile()
  let page: Page

  beforeAll(async () => {
    const program = startProgram({ configFolder: makeFolder(atEnd) }, atEnd)
    page = await browser().newPage({ viewport: { width: 1400, height: 880 }, colorScheme: 'light' })
    await page.goto(await program.waitFor(READY))
  })

  const forget = () =>
    page.evaluate(async () => {
      const { connections } = window.workbench
      for (const { id } of await connections.list()) await connections.delete(id)
      localStorage.clear()
    })

  /** The home view, as a new user sees it. */
  const openWindow = async (): Promise<Page> => {
    await forget()
    await page.reload()
    await page.getByText('100% Local · Zero Telemetry').waitFor()
    return page
  }

  /** A SQLite database made by the given script, opened from the sidebar. */
  const openDatabase = async (script: string): Promise<Page> => {
    const filePath = join(makeFolder(atEnd), 'shop.db')
    new Database(filePath).exec(script).close()
    await forget()
    await page.evaluate(
      (filePath) => window.workbench.connections.save({ name: 'Shop', type: 'sqlite', filePath }),
      filePath,
    )
    await page.reload()
    const hub = page.getByRole('navigation', { name: 'Workspace' })
    await hub.getByRole('button', { name: 'Shop', exact: true }).click()
    await page.getByRole('tab', { name: 'Overview' }).waitFor()
    return page
  }

  return { openWindow, openDatabase }
}
