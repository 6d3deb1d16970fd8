/*
 * Starts the program as a process of its own and checks what surrounds a session: handing over
 * projects, several tabs, kept settings, ending, access and damaged data. A start gets a
 * configuration folder, and two starts that are given the same folder meet as one installation,
 * while a fresh folder isolates a test. The usual path is to start, wait for the printed address
 * and open it in a page. Several tests depend on when a listener is attached or a process is
 * interrupted, so the order of their lines matters.
 */
import { once } from 'node:events'
import { mkdirSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { expect, test } from 'vitest'
import type {} from '@/frontend/shell/workbench'
import { shareBrowser, skipOnboarding } from './support/browser'
import { makeFolder, READY, startProgram } from './support/program'

const browser = shareBrowser()
const LOADED = /The window has loaded/

/**
 * The project is passed by its bare file name, which only makes sense relative to the working
 * directory of that launch. The switch in front of it must not be mistaken for the file.
 */
const makeProject = () => {
  const workingDirectory = makeFolder()
  writeFileSync(join(workingDirectory, 'report.omproj'), '{}')
  return { workingDirectory, args: ['--verbose', 'report.omproj'] }
}

test('a project named at the start waits for the page and reaches it once', async () => {
  const program = startProgram({ configFolder: makeFolder(), ...makeProject() })
  const page = await browser().newPage()
  await skipOnboarding(page)
  const messages: string[] = []
  // Attached before the page is opened, since frames that arrive before the listener exists would
  // not be counted.
  page.on('websocket', (socket) =>
    socket.on('framereceived', ({ payload }) => messages.push(String(payload))),
  )
  await page.goto(await program.waitFor(READY))
  await page.getByRole('dialog', { name: 'Open Tessarel Project' }).waitFor()
  // The page asks by itself; 300 ms after it has loaded, it is told of what still waits.
  // The dialog's inspection names the file too.
  await sleep(600)
  // Leaves out the frames of the dialog's inspection, which contain fileName, and expects one that
  // delivers the project. Two would mean that the page got it both by asking and by being told.
  // That a second message does not come can't be waited for, hence the fixed pause.
  expect(
    messages.filter((message) => /report\.omproj/.test(message) && !/fileName/.test(message)),
  ).toHaveLength(1)
})

test('a second launch hands its project to the first, even after the page lost its connection for a moment', async () => {
  const configFolder = makeFolder()
  const program = startProgram({ configFolder })
  const page = await browser().newPage()
  await skipOnboarding(page)
  const connections: { close(): Promise<void> }[] = []
  // The program's end is the one to break: closed at the page's end, it would stay open while the page is busy.
  await page.routeWebSocket(/bridge/, (connection) => {
    // Each connection of the page adds its program side to the list, so the first entry is the
    // original connection and a length of 2 means that the page has connected again.
    connections.push(connection.connectToServer())
  })
  await page.goto(await program.waitFor(READY))
  await page.getByText('100% Local · Zero Telemetry').waitFor()
  await connections[0]?.close()
  await expect.poll(() => connections.length).toBe(2)

  // Not awaited here, because the promise resolves only when the second launch delivers its
  // project. The listener has to be in place before that launch begins.
  const opened = page.evaluate(
    () => new Promise<string>((resolve) => window.workbench.project.onOpenProjectFile(resolve)),
  )
  const project = makeProject()
  const second = startProgram({ configFolder, ...project })
  // A launch that handed over its project ends by itself with 0 and does not stay as a second
  // program.
  expect(await second.ended).toBe(0)
  // The second start prints the address, because there is no window that could come to the front.
  expect(second.printed()).toBe(program.printed())
  // The bare name is resolved against the folder of the second launch. The first one was started
  // without that folder and could not find the file by name alone.
  expect(await opened).toBe(join(project.workingDirectory, 'report.omproj'))
  await page.getByRole('dialog', { name: 'Open Tessarel Project' }).waitFor()
})

test('a second tab says that there is another, until it is alone', async () => {
  const address = await startProgram({ configFolder: makeFolder() }).waitFor(READY)
  // Both tabs have to belong to one context. Pages made directly from the browser get a context
  // each, share no storage and can't notice one another.
  const context = await browser().newContext()
  const first = await context.newPage()
  await first.goto(address)
  await first.getByText('100% Local · Zero Telemetry').waitFor()
  const second = await context.newPage()
  await second.goto(address)
  const message = second.getByText('Tessarel is also open in another tab.')
  await message.waitFor()
  await first.close()
  await message.waitFor({ state: 'hidden' })
})

test('light and dark are kept from one start to the next, whatever address the page has', async () => {
  const configFolder = makeFolder()
  const program = startProgram({ configFolder })
  // Fixes the preferred scheme, so that the first check does not depend on the settings of the
  // machine.
  const page = await browser().newPage({ colorScheme: 'light' })
  await skipOnboarding(page)
  const theme = () => page.locator('html').getAttribute('data-theme')
  const address = await program.waitFor(READY)
  await page.goto(address)
  await page.getByText('100% Local · Zero Telemetry').waitFor()
  expect(await theme()).toBe('light')
  await page.getByRole('button', { name: 'Color Palette, Theme & Backgrounds' }).click()
  await page.getByRole('radio', { name: 'Dark' }).click()
  expect(await theme()).toBe('dark')

  program.interrupt()
  expect(await program.ended).toBe(0)
  await page.getByText('Tessarel has ended').waitFor()
  const { port } = new URL(address)
  // Occupies the port of the first start and forces the next one onto another. Browser storage
  // belongs to an origin, and the port is part of it, so the dark theme has to come from the
  // configuration folder.
  const other = createServer().listen(Number(port), '127.0.0.1')
  await once(other, 'listening')
  const elsewhere = startProgram({ configFolder })
  await page.goto(await elsewhere.waitFor(READY))
  await page.getByText('100% Local · Zero Telemetry').waitFor()
  expect([await theme(), new URL(page.url()).port === port]).toEqual(['dark', false])
  await page.getByRole('button', { name: 'Color Palette, Theme & Backgrounds' }).click()
  await page.getByRole('radio', { name: 'Light' }).click()
  // Returns the stored text, not a yes or no. It is polled because the click comes back before the
  // program has necessarily kept the choice, and an interruption in between could lose it.
  const isKept = () =>
    page.evaluate(async () => (await window.workbench.preferences.read())?.entries['vorlund.theme.v1'])
  await expect.poll(isKept).toContain('light')
  elsewhere.interrupt()
  await elsewhere.ended
  other.close()

  // The port is free again, and the page returns to its first address, where it was last dark.
  // Light has to win there, because it is the later choice.
  await page.goto(await startProgram({ configFolder }).waitFor(READY))
  await page.getByText('100% Local · Zero Telemetry').waitFor()
  expect([await theme(), new URL(page.url()).port]).toEqual(['light', port])
})

test('the program opens a window of its own, and a launch while it is ending takes its place', async () => {
  const configFolder = makeFolder()
  const first = startProgram({ configFolder, window: 'headless' })
  await first.waitFor(LOADED)
  first.interrupt()
  // Started without waiting for the first to end, so that the launch falls into the time of its
  // ending, with the same folder.
  const second = startProgram({ configFolder, window: 'headless' })
  expect(await first.ended).toBe(0)
  await second.waitFor(LOADED)
})

test('in a browser tab, Exit asks before unsaved work is lost', async () => {
  const program = startProgram({ configFolder: makeFolder() })
  const page = await browser().newPage()
  await skipOnboarding(page)
  await page.goto(await program.waitFor(READY))
  await page.getByRole('menuitem', { name: 'File' }).waitFor()
  // As a view with unsaved work does.
  await page.evaluate(() => window.addEventListener('beforeunload', (event) => event.preventDefault()))
  // The round with Cancel must leave the program running, or the menu could not be used for the
  // second round, which ends it.
  for (const answer of ['Cancel', 'Exit']) {
    await page.getByRole('menuitem', { name: 'File' }).click()
    await page.getByRole('menuitem', { name: 'Exit' }).click()
    await page.getByText('Exit Tessarel?').waitFor()
    await page.getByRole('button', { name: answer, exact: true }).click()
  }
  expect(await program.ended).toBe(0)
})

test('without the address that the program prints, nobody gets in', async () => {
  const address = await startProgram({ configFolder: makeFolder() }).waitFor(READY)
  // Redirects are not followed, so the status is that of the first answer: 303 for the printed
  // address, 403 for a missing or wrong key.
  const ask = async (url: string | URL) => (await fetch(url, { redirect: 'manual' })).status
  expect(await ask(new URL('/', address))).toBe(403)
  expect(await ask(new URL('/?key=wrong', address))).toBe(403)
  expect(await ask(address)).toBe(303)
})

test('a data folder that cannot be made is told in one line', async () => {
  // An ordinary file stands where the folder should be, so nothing can be created beneath it.
  const file = join(makeFolder(), 'file')
  writeFileSync(file, '')
  const program = startProgram({ configFolder: file })
  expect(await program.ended).toBe(1)
  // The dot does not match a line break, so the pattern also rules out a second line, such as a
  // stack trace.
  expect(program.printed()).toMatch(/^The data folder .+ can't be written\. .+ start again\.\n$/)
})

test('a damaged file of saved things does not pass for an empty list', async () => {
  const configFolder = makeFolder()
  const dataFolder = join(configFolder, 'Tessarel', 'vorlund')
  mkdirSync(dataFolder, { recursive: true })
  // The text breaks off inside a property name and can't be parsed. It is written before the
  // start, so the program meets the damage when it first reads the list.
  writeFileSync(join(dataFolder, 'connections.json'), '[{"id": "a", "na')
  const page = await browser().newPage()
  await skipOnboarding(page)
  await page.goto(await startProgram({ configFolder }).waitFor(READY))
  await page.getByText("connections.json can't be read").waitFor()
})
