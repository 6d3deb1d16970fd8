import { beforeEach, expect, test, vi } from 'vitest'
import { createTestDesktop, type TestDesktop } from '@/desktop/testing/testDesktop'
import { createLifecycle } from './lifecycle'

let desktop: TestDesktop

const start = (platform: NodeJS.Platform) =>
  createLifecycle(
    platform,
    () => desktop,
    async () => {},
  ).events

beforeEach(() => {
  desktop = createTestDesktop()
})

const closeWindow = (platform: NodeJS.Platform) => {
  desktop.window = null
  start(platform).windowClosed()
  return desktop.calls
}

test('the last window ends the program, except on macOS', async () => {
  expect(closeWindow('darwin')).toEqual([])
  expect(closeWindow('linux')).toEqual([['quit']])
})

test('a second launch brings the window to the front, and opens one where none is left', async () => {
  const events = start('darwin')
  events.secondLaunch(['node', '--version'], '/')
  expect(desktop.window?.isOpen).toBe(true)
  expect(desktop.calls).toEqual([])
  events.secondLaunch(['node', '--version'], '/')
  expect(desktop.calls).toEqual([['focus']])
})

test('a link of the page opens outside only when its address may', async () => {
  const events = start('linux')
  for (const url of ['file:///etc/passwd', 'https://example.org', 'javascript:alert(1)']) events.openUrl(url)
  expect(desktop.calls).toEqual([['openExternal', 'https://example.org/']])
})

test('the end of the program waits for its connections, but not for long', async () => {
  vi.useFakeTimers()
  const { events } = createLifecycle(
    'linux',
    () => desktop,
    () => new Promise(() => {}),
  )
  const ended = events.beforeQuit()
  await vi.advanceTimersByTimeAsync(2000)
  await ended
  vi.useRealTimers()
})
