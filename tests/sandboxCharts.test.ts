/*
 * Joins tables from PostgreSQL, MariaDB and a CSV file in one sandbox and follows the result from
 * SQL to chart, dashboard and wallboard. The single test is one long sequence on one page: what is
 * saved in the first run is needed after the restart, where the sources are missing at first and
 * are brought back one by one. The CSV file is moved away and rewritten along the way to provoke
 * failures and refreshes, so its state at each step matters to the next.
 */
import { renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { Client } from 'pg'
import { expect, onTestFinished, test } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { openMysqlEngine } from '@/providers/testing/openEngine'
import { startPostgres } from '@/providers/testing/startPostgres'
import type { TestServer } from '@/providers/testing/testServer'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { shareBrowser, skipOnboarding } from './support/browser'
import { makeFolder, READY, startProgram } from './support/program'

const getBrowser = shareBrowser()

/**
 * With the data below, shops 1 and 2 lie in N and shop 3 in S, so the result is Northern 120 (100
 * + 20) and Southern 3.
 */
const JOIN = `SELECT title, SUM(amount) AS amount FROM orders JOIN shops USING (shop) JOIN areas USING (area) GROUP BY title`

/** Orders in one server, their shops in another, and the shops' areas in a file. */
const fillSources = async (postgres: TestServer, mariadb: TestServer): Promise<ConnectionProfileInput[]> => {
  // The pg client calls the login user where the test server says username; the other fields are
  // passed on under their own names.
  const { username: user, ...address } = postgres
  const client = new Client({ user, ...address })
  await client.connect()
  await client.query(
    `CREATE TABLE orders AS SELECT * FROM (VALUES (1, 100), (2, 20), (3, 3)) o (shop, amount)`,
  )
  await client.end()
  const engine = await openMysqlEngine(mariadb)
  await engine.run(
    `CREATE TABLE shops AS SELECT 1 AS shop, 'N' AS area UNION SELECT 2, 'N' UNION SELECT 3, 'S'`,
  )
  await engine.close()
  const filePath = join(makeFolder(), 'areas.csv')
  writeFileSync(filePath, 'area,title\nN,Northern\nS,Southern\n')
  // The file stays last, because the test takes its path from the last profile. The names double
  // as DuckDB aliases, which the JOIN relies on.
  return [
    { id: 'orders', name: 'orders', type: 'postgres', database: 'postgres', encryptTls: false, ...postgres },
    { id: 'shops', name: 'shops', type: 'mysql', database: 'shop', encryptTls: false, ...mariadb },
    { id: 'areas', name: 'areas', type: 'csv', filePath },
  ]
}

describeWithMariadb('PostgreSQL, MariaDB and a file in one sandbox', async (mariadb) => {
  const postgres = await startPostgres()

  test('they are charted and put on a dashboard, which comes back after a restart', async () => {
    const profiles = await fillSources(postgres, mariadb)
    const configFolder = makeFolder()
    const page = await getBrowser().newPage({ viewport: { width: 1400, height: 880 } })
    onTestFinished(() => page.close())
    await skipOnboarding(page)
    // Used for both runs: the same folder keeps what was saved, and the same page is pointed at
    // the address of the new run.
    const start = async () => {
      const program = startProgram({ configFolder })
      await page.goto(await program.waitFor(READY))
      await page.getByRole('banner').waitFor()
      return program
    }
    const press = (name: string | RegExp) =>
      page.getByRole('main').getByRole('button', { name, exact: true }).first().click()
    const hub = page.getByRole('navigation', { name: 'Workspace' })
    // Evaluated at each use, so this one locator serves whichever dialog is last on the page at
    // that moment.
    const dialog = page.getByRole('dialog').last()
    // The titles come from the CSV and reach the orders in PostgreSQL through the shops in
    // MariaDB, so this label needs all three sources.
    const chart = page.getByRole('img', { name: /2 categories, Northern to Southern/ })

    const program = await start()
    await page.evaluate(async (profiles) => {
      for (const profile of profiles) await window.workbench.connections.save(profile)
    }, profiles)
    await page.reload()
    await hub.getByRole('button', { name: 'Cross-Source Sandbox' }).click()
    for (const { name } of profiles) {
      await press(/Add Source/)
      await dialog.getByRole('combobox').click()
      // The bracket after the name pins the option to that source; it is escaped twice, for the
      // string and for the pattern.
      await page.getByRole('option', { name: new RegExp(`^${name} \\(`) }).click()
      await dialog.getByRole('listbox', { name: 'Objects to stage' }).getByRole('option').first().click()
      await dialog.getByRole('textbox', { name: 'DuckDB Alias' }).fill(name)
      await dialog.getByRole('button', { name: 'Stage Source' }).click()
      await page.getByRole('article', { name, exact: true }).waitFor()
    }
    await press('Save Sandbox')
    await dialog.getByRole('textbox', { name: 'Sandbox Name' }).fill('Three places')
    await page.keyboard.press('Enter')
    await page.getByRole('heading', { name: 'Three places' }).waitFor()

    await press(/Write SQL/)
    await page.locator('.cm-content').fill(JOIN)
    await press(/^Run/)
    await page.getByText('Northern').waitFor()
    await press(/Visualize|Chart|Vuzuveru/)
    await chart.waitFor()
    await page.getByRole('textbox', { name: 'Insight name' }).fill('By area')
    await press(/^Save/)
    await page.getByText('Saved insight "By area"').waitFor()

    // No connection is open: what is begun here belongs to the sandbox.
    await press('New')
    await page.getByRole('menuitem', { name: 'New Dashboard' }).click()
    await press(/^By area/)
    await chart.waitFor()
    await press(/^Save/)
    await page.getByText('Saved dashboard').waitFor()

    program.interrupt()
    // The second run uses the same folder, so the first has to be gone before it starts.
    await program.ended
    const areas = profiles.at(-1)?.filePath ?? ''
    renameSync(areas, `${areas}.away`)
    await start()
    // Without a keychain the passwords have ended with the program. With one, they are taken away here.
    await page.evaluate(async () => {
      const { list, save } = window.workbench.connections
      for (const profile of await list())
        if (profile.hasStoredPassword) await save({ ...profile, password: '' })
    })
    await page.reload()
    await hub.getByRole('button', { name: 'Three places' }).click()

    await page.getByText('Sign in to "shops" to load its data.').waitFor()
    renameSync(`${areas}.away`, areas)
    // Brings back the file alone; the two servers still wait for their passwords.
    await press('Retry areas')
    await page.getByRole('article', { name: 'areas', exact: true }).waitFor()
    await press('Update Saved')
    await page.keyboard.press('Enter')
    // Saving now would keep one source of three, hence the warning. Both dialogs are cancelled so
    // that the saved sandbox stays whole.
    await page.getByText('Drop 2 sources from the saved sandbox?').waitFor()
    await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click()
    await dialog.getByRole('button', { name: 'Cancel' }).click()
    for (const [name, { password }] of Object.entries({ orders: postgres, shops: mariadb })) {
      await press(`Sign In to ${name}`)
      await dialog.getByLabel(/^Password/).fill(password)
      await dialog.getByRole('button', { name: /& Connect$/ }).click()
      await page.getByRole('article', { name, exact: true }).waitFor()
    }
    await press(/By area/)
    await chart.waitFor()
    await press('New')
    await page.getByRole('menuitem', { name: 'New Pivot View' }).click()
    await press(/^orders/)
    await page.getByRole('complementary', { name: 'Data Fields' }).getByText('amount').waitFor()

    await page.getByRole('tab', { name: 'Cross-Source Sandbox' }).click()
    await press(/Untitled Dashboard/)
    await expect.poll(() => page.getByRole('region', { name: 'By area' }).locator(chart).count()).toBe(1)

    // Only the title of N changes, so the refresh must turn Northern into Nordic at the same
    // place.
    writeFileSync(areas, 'area,title\nN,Nordic\nS,Southern\n')
    await page.keyboard.press('F5')
    await page.getByRole('img', { name: /2 categories, Nordic to Southern/ }).waitFor()
    renameSync(areas, `${areas}.away`)
    await page.keyboard.press('F5')
    await page.getByText('1 source could not be refreshed').waitFor()
    // Rename first, write second: the other way round, the renamed file would replace the new text
    // with the one that says Nordic.
    renameSync(`${areas}.away`, areas)
    writeFileSync(areas, 'area,title\nN,Northern\nS,Southern\n')

    await press('Wallboard')
    await dialog.getByRole('button', { name: 'Start Wallboard' }).click()
    await page.getByRole('region', { name: 'Wallboard kiosk controls' }).waitFor()
    await page.keyboard.press('r')
    // Northern is back in the file, so the chart matches again once r has reloaded the data.
    await chart.waitFor()
    await page.keyboard.press('Escape')

    // Ends the sessions without using the page's own controls; the refresh that follows must then
    // report the sandbox as closed.
    await page.evaluate(async () => {
      const { federation } = window.workbench
      for (const { sessionId } of await federation.listSessions()) await federation.closeSession(sessionId)
    })
    await page.keyboard.press('F5')
    const closed = page.getByText('The sandbox "Three places" is closed.')
    await closed.waitFor()
    await press('Open Again')
    await closed.waitFor({ state: 'detached' })
    await expect.poll(() => page.getByRole('region', { name: 'By area' }).locator(chart).count()).toBe(1)
  })
})
