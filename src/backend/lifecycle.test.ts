/*
 * Drives the lifecycle events against a test desktop that records its calls, and compares those
 * records. Every test gets a fresh desktop, which the lifecycle reads through a getter, so a test
 * may change the window before it fires an event.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createTestDesktop, type TestDesktop } from '@/desktop/testing/testDesktop'
import { createLifecycle } from './lifecycle'

let desktop: TestDesktop

const start = (platform: NodeJS.Platform) =>
  createLifecycle(
    platform,
    () => desktop,
    async () => {},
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
  // Nothing is awaited before this check, so the test desktop has to open its window within the
  // call itself.
  expect(desktop.window?.isOpen).toBe(true)
  expect(desktop.calls).toEqual([])
  events.secondLaunch(['node', '--version'], '/')
  expect(desktop.calls).toEqual([['focus']])
})

test('a link of the page opens outside only when its address may', async () => {
  const events = start('linux')
  // The calls aren't awaited: an async function runs up to its first await at once, which here
  // includes `openExternal`. The slash in the expected address shows that the validated form is
  // passed on.
  for (const url of ['file:///etc/passwd', 'https://example.org', 'javascript:alert(1)']) events.openUrl(url)
  expect(desktop.calls).toEqual([['openExternal', 'https://example.org/']])
})

test('the end of the program waits for what is being written, and for its connections but not for long', async () => {
  // Has to come before `beforeQuit`, which starts its own timer as soon as it is called.
  vi.useFakeTimers()
  const { events } = createLifecycle(
    'linux',
    () => desktop,
    () => new Promise(() => {}),
    () => new Promise((resolve) => setTimeout(resolve, 5000)),
  )
  const ended = vi.fn()
  events.beforeQuit().then(ended)
  // The connections never close, so their wait is given up after 2000 ms. Writing takes 5000 ms
  // and has no such limit, so the end comes at 5000 and not at 4999.
  await vi.advanceTimersByTimeAsync(4999)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(ended).toHaveBeenCalled()
  vi.useRealTimers()
})
