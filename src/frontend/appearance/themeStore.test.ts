import { beforeEach, expect, test, vi } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testBackEnd'
import { startTheme, useThemeStore } from './themeStore'

const KEY = 'vorlund.theme.v1'
const storage = new Map<string, string>()
const page = { dataset: { theme: '' } }
const controlColors: string[] = []

beforeEach(() => {
  storage.clear()
  controlColors.length = 0
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
  })
  vi.stubGlobal('document', { documentElement: page })
  vi.stubGlobal('getComputedStyle', () => ({
    getPropertyValue: () => (page.dataset.theme === 'dark' ? ' #f4f8fd' : ' #122c4d'),
  }))
  const requests = new RequestTable()
  requests.handle('app', {
    setTitleBarOverlay: (color) => {
      controlColors.push(color)
    },
  })
  answerPageWith(requests)
})

test.each([
  ['{"paletteId":"default","themeMode":"dark"}', 'dark', 'dark'],
  ['{"themeMode":"sepia"}', 'system', 'light'],
  ['not JSON', 'system', 'light'],
  ['null', 'system', 'light'],
])('stored %s starts as %s and shows %s', (stored, themeMode, resolvedMode) => {
  storage.set(KEY, stored)
  startTheme()
  expect(useThemeStore.getState()).toMatchObject({ themeMode, resolvedMode })
  expect(page.dataset.theme).toBe(resolvedMode)
})

test('a switch is painted, kept, and told to the window', () => {
  startTheme()
  useThemeStore.getState().toggleDarkLight()
  expect(page.dataset.theme).toBe('dark')
  expect(JSON.parse(storage.get(KEY) ?? '')).toEqual({ paletteId: 'default', themeMode: 'dark' })
  expect(controlColors).toEqual(['#122c4d', '#f4f8fd'])
})
