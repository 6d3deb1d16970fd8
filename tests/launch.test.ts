import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { shareBrowser } from './support/browser'
import { makeFolder, READY, startProgram } from './support/program'

const browser = shareBrowser()
const LOADED = /The window has loaded/

const makeProject = () => {
  const workingDirectory = makeFolder()
  writeFileSync(join(workingDirectory, 'report.omproj'), '{}')
  return { workingDirectory, args: ['--verbose', 'report.omproj'] }
}

test('a project named at the start waits for the page and reaches it once', async () => {
  const program = startProgram({ configFolder: makeFolder(), ...makeProject() })
  const page = await browser().newPage()
  const messages: string[] = []
  page.on('websocket', (socket) =>
    socket.on('framereceived', ({ payload }) => messages.push(String(payload))),
  )
  await page.goto(await program.waitFor(READY))
  await page.getByRole('dialog', { name: 'Open Project' }).waitFor()
  // The page asks by itself; 300 ms after it has loaded, it is told of what still waits.
  await sleep(600)
  expect(messages.filter((message) => message.includes('report.omproj'))).toHaveLength(1)
})

test('a page that lost its connection for a moment still hears of a second launch', async () => {
  const configFolder = makeFolder()
  const program = startProgram({ configFolder })
  const page = await browser().newPage()
  const connections: { close(): Promise<void> }[] = []
  await page.routeWebSocket(/bridge/, (connection) => {
    connections.push(connection)
    connection.connectToServer()
  })
  await page.goto(await program.waitFor(READY))
  await page.getByText('100% Local · Zero Telemetry').waitFor()
  await connections[0]?.close()
  await expect.poll(() => connections.length).toBe(2)

  await startProgram({ configFolder, ...makeProject() }).ended
  await page.getByRole('dialog', { name: 'Open Project' }).waitFor()
})

test('a launch while the program is ending takes its place', async () => {
  const configFolder = makeFolder()
  const first = startProgram({ configFolder, window: 'headless' })
  await first.waitFor(LOADED)
  first.interrupt()
  const second = startProgram({ configFolder, window: 'headless' })
  expect(await first.ended).toBe(0)
  await second.waitFor(LOADED)
})

test('a data folder that cannot be made is told in one line', async () => {
  const file = join(makeFolder(), 'file')
  writeFileSync(file, '')
  const program = startProgram({ configFolder: file })
  expect(await program.ended).toBe(1)
  expect(program.printed()).toMatch(/^The data folder .+ can't be written\. .+ start again\.\n$/)
})
