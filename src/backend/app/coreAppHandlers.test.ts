/*
 * Sends `app` requests through a request table to handlers that work on a test desktop, which
 * records the calls it gets. Each test starts with a new table and a desktop with an open window.
 * The handlers get the assets folder of the project, so the icon cases depend on the files in it.
 * Comparing both answers and recorded calls shows that refused input does not reach the desktop.
 */
import { fileURLToPath } from 'node:url'
import { beforeEach, expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { createTestDesktop, type TestDesktop } from '@/desktop/testing/testDesktop'
import { APP_BRANDING } from '@/shared/app/branding'
import { registerCoreAppHandlers } from './coreAppHandlers'

let desktop: TestDesktop
let ask: (verb: string, ...args: unknown[]) => Promise<unknown>

beforeEach(async () => {
  const requests = new RequestTable()
  desktop = createTestDesktop()
  await desktop.openWindow()
  registerCoreAppHandlers(requests, desktop, fileURLToPath(new URL('../../../assets', import.meta.url)))
  ask = (verb, ...args) => requests.answer(`app:${verb}`, args)
})

test('the program tells its name, its version and what it runs on', async () => {
  expect(await ask('getBranding')).toEqual(APP_BRANDING)
  expect(await ask('getInfo')).toMatchObject({ platform: process.platform, secretEncryptionAvailable: true })
})

test('an outside address is checked, then opened by the system', async () => {
  expect(await ask('openExternal', ' https://example.org ')).toEqual({ ok: true })
  expect(await ask('openExternal', 'file:///etc/passwd')).toEqual({
    ok: false,
    error: 'Unsupported URL protocol: file:',
  })
  expect(desktop.calls).toEqual([['openExternal', 'https://example.org/']])
})

test('the window controls take hex colours only', async () => {
  // The first two pass, with six digits or eight; the short form, the missing hash, the colour
  // name and the number are ignored without an error.
  for (const color of ['#1A2B3C', '#1a2b3c80', '#fff', '1A2B3C', 'red', 7]) {
    await ask('setTitleBarOverlay', color)
  }
  expect(desktop.calls).toEqual([
    ['setTitleBarColor', '#1A2B3C'],
    ['setTitleBarColor', '#1a2b3c80'],
  ])
})

// `toString` is a name that plain objects inherit, so it would slip through a check made with
// `in`.
test.each([
  ['default', true],
  ['aurelin-gold', true],
  ['aurelin-noir', true],
  ['toString', false],
  ['../icon', false],
])('icon variant %s: %s', async (variant, ok) => {
  expect(await ask('setIconVariant', variant)).toEqual({ ok })
  expect(desktop.calls).toHaveLength(ok ? 1 : 0)
})

test('full screen answers the state of the window, and false without one', async () => {
  // The argument is turned into a boolean, so 'yes' switches full screen on and 0 switches it off.
  expect(await ask('setFullScreen', 'yes')).toEqual({ fullScreen: true })
  expect(await ask('getFullScreen')).toEqual({ fullScreen: true })
  expect(await ask('setFullScreen', 0)).toEqual({ fullScreen: false })
  desktop.window = null
  expect(await ask('setFullScreen', true)).toEqual({ fullScreen: false })
})
