/*
 * Writes the script's database into a fresh folder, starts a program of its own on that folder,
 * saves the connection through the page and opens it. Program and page are new on each call; the
 * browser alone is passed in.
 */
import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Browser, Page } from 'playwright-core'
import type {} from '@/frontend/shell/workbench'
import { makeFolder, READY, startProgram } from './program'

/** The window on a SQLite database made by the given script, opened from the sidebar. */
export const openDatabase = async (browser: Browser, script: string): Promise<Page> => {
  const configFolder = makeFolder()
  const filePath = join(configFolder, 'shop.db')
  new Database(filePath).exec(script).close()
  const program = startProgram({ configFolder })
  const page = await browser.newPage({ viewport: { width: 1400, height: 880 } })
  await page.goto(await program.waitFor(READY))
  await page.evaluate(
    (filePath) => window.workbench.connections.save({ name: 'Shop', type: 'sqlite', filePath }),
    filePath,
  )
  // The connection was saved past the sidebar, which lists it after loading anew.
  await page.reload()
  const hub = page.getByRole('navigation', { name: 'Workspace' })
  await hub.getByRole('button', { name: 'Shop', exact: true }).click()
  await page.getByRole('tab', { name: 'Overview' }).waitFor()
  return page
}
