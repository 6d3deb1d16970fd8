import { beforeEach, expect, test } from 'vitest'
import { createTestDesktop, type TestDesktop } from '@/desktop/testDesktop'
import { createLifecycle } from './lifecycle'

let desktop: TestDesktop

beforeEach(() => {
  desktop = createTestDesktop()
})

const closeWindow = (platform: NodeJS.Platform) => {
  desktop.window = null
  createLifecycle(platform, () => desktop).events.windowClosed()
  return desktop.calls
}

test('the last window ends the program, except on macOS', async () => {
  expect(closeWindow('darwin')).toEqual([])
  expect(closeWindow('linux')).toEqual([['quit']])
})

test('a second launch brings the window to the front, and opens one where none is left', async () => {
  const { events } = createLifecycle('darwin', () => desktop)
  events.secondLaunch(['node', '--version'], '/')
  expect(desktop.window?.isOpen).toBe(true)
  expect(desktop.calls).toEqual([])
  events.secondLaunch(['node', '--version'], '/')
  expect(desktop.calls).toEqual([['focus']])
})

test('a link of the page opens outside only when its address may', async () => {
  const { events } = createLifecycle('linux', () => desktop)
  for (const url of ['file:///etc/passwd', 'https://example.org', 'javascript:alert(1)']) events.openUrl(url)
  expect(desktop.calls).toEqual([['openExternal', 'https://example.org/']])
})
