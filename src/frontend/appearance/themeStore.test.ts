/*
 * Runs the theme store against a faked document, storage, system mode and back end. The store
 * reads storage and paints while its module loads, so a test fills `storage` first and then calls
 * `startPage`, which loads a fresh copy. What the store did is read back from `root`, `storage`
 * and `told`, and all three are renewed before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import type { BrandKitProfile } from '@/shared/appearance/brandKit'

const THEME_KEY = 'vorlund.theme.v1'
const ICON_KEY = 'vorlund.appIcon.v1'

let storage: Map<string, string>
/** What the back end was told. */
let told: string[]
let root: { style: Map<string, string>; dataset: Record<string, string> }
const system = { isDark: false, listeners: new Set<() => void>() }

/**
 * The flag has to change before the listeners run, because the repaint they start asks for the
 * mode again.
 */
const switchSystem = (isDark: boolean) => {
  system.isDark = isDark
  for (const listener of system.listeners) listener()
}

/** The store as it is after a start of the page. */
const startPage = async () => {
  // Without this the import would return the store of the test before, which has already read its
  // storage. The back-end helper is imported after the reset too, so that it and the store share
  // one set of modules.
  vi.resetModules()
  const { answerPageWith } = await import('@/frontend/shell/testing/testBackEnd')
  answerPageWith(requests())
  return (await import('./themeStore')).useThemeStore
}

const requests = () => {
  const table = new RequestTable()
  table.handle('app', {
    setTitleBarOverlay: (color) => void told.push(color),
    setIconVariant: (variant) => {
      told.push(variant)
      // The store doesn't look at this answer: a refused icon still becomes the chosen one.
      return { ok: false }
    },
  })
  return table
}

beforeEach(() => {
  storage = stubLocalStorage()
  told = []
  system.isDark = false
  system.listeners.clear()
  // The fake element writes its style properties to this map and shares `dataset` with `root`, so
  // tests can look at both.
  const style = new Map<string, string>()
  root = { style, dataset: {} }
  vi.stubGlobal('document', {
    documentElement: { ...root, style: { setProperty: style.set.bind(style) }, offsetHeight: 0 },
  })
  // A new object for each call, with `matches` fixed at that moment; the listeners sit in the
  // shared set so that `switchSystem` reaches them.
  vi.stubGlobal('matchMedia', () => ({
    matches: system.isDark,
    addEventListener: (_: string, listener: () => void) => system.listeners.add(listener),
    removeEventListener: (_: string, listener: () => void) => system.listeners.delete(listener),
  }))
})

const acme: BrandKitProfile = {
  id: 'acme',
  name: 'Acme',
  logoAssetId: null,
  primaryHex: '#7C3AED',
  accentHex: '#EC4899',
  showInPresentMode: false,
  stampExports: false,
  hideTessarelWatermark: false,
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
}

test.each([
  [undefined, 'default', 'system', 'light'],
  ['{"paletteId":"midnight-lime","themeMode":"dark"}', 'electric-pulse', 'dark', 'dark'],
  ['{"paletteId":"nobody","themeMode":"dark"}', 'default', 'dark', 'dark'],
  ['{"paletteId":"void-violet","themeMode":"auto"}', 'void-violet', 'system', 'light'],
  ['not JSON', 'default', 'system', 'light'],
  ['null', 'default', 'system', 'light'],
])('the stored theme %s is painted while the page loads', async (text, paletteId, themeMode, mode) => {
  if (text) storage.set(THEME_KEY, text)
  const store = await startPage()
  // The paint during loading isn't counted, so the revision is still 0.
  expect(store.getState()).toMatchObject({ paletteId, themeMode, resolvedMode: mode, themeRevision: 0 })
  expect(root.dataset).toEqual({ palette: paletteId, theme: mode })
  expect(root.style.get('color-scheme')).toBe(mode)
  expect(root.style.size).toBe(30)
  // Loading writes nothing back, not even when an id was replaced, as `midnight-lime` is by
  // `electric-pulse`.
  expect(storage.get(THEME_KEY)).toBe(text)
})

test.each([
  [' aurelin-gold ', 'aurelin-gold'],
  ['"aurelin-noir"', 'aurelin-noir'],
  ['{"variant":"aurelin-noir"}', 'aurelin-noir'],
  ['gold', 'default'],
  ['{"variant":"gold"}', 'default'],
])('the stored icon %s is %s', async (text, variant) => {
  storage.set(ICON_KEY, text)
  const store = await startPage()
  expect(store.getState().effectiveIconVariant).toBe(variant)
  // The one message so far is the title bar colour; at a start the icon waits for `initTheme`.
  expect(told).toHaveLength(1)
  store.getState().initTheme()
  expect(told).toContain(variant)
})

test('an icon that there is not changes nothing', async () => {
  const store = await startPage()
  store.getState().setIconVariant('aurelin-gold')
  // The trailing space makes this one invalid: only text read from storage is trimmed.
  store.getState().setIconVariant('aurelin-noir ')
  expect(store.getState()).toMatchObject({ iconVariant: 'aurelin-gold', themeRevision: 0 })
  expect(storage.get(ICON_KEY)).toBe('aurelin-gold')
  expect(told.slice(1)).toEqual(['aurelin-gold'])
})

test('the window follows the system until light or dark is chosen', async () => {
  const store = await startPage()
  const stop = store.getState().initTheme()
  switchSystem(true)
  // `initTheme` repaints once and the switch once more, hence 2.
  expect(store.getState()).toMatchObject({ themeMode: 'system', resolvedMode: 'dark', themeRevision: 2 })
  expect(root.dataset.theme).toBe('dark')
  expect(storage.has(THEME_KEY)).toBe(false)

  store.getState().toggleDarkLight()
  switchSystem(false)
  switchSystem(true)
  // The toggle made it 3; the two switches after it repaint nothing, as the mode is no longer
  // `system`.
  expect(store.getState()).toMatchObject({ themeMode: 'light', resolvedMode: 'light', themeRevision: 3 })
  expect(storage.get(THEME_KEY)).toBe('{"paletteId":"default","themeMode":"light"}')
  stop()
  expect(system.listeners.size).toBe(0)
})

test('a brand covers the palette, which comes back when the brand goes', async () => {
  const store = await startPage()
  const { setBrandOverride, setPalette } = store.getState()
  setBrandOverride(acme)
  setBrandOverride({ ...acme, name: 'Acme Ltd' })
  // The name isn't among the compared fields, so the second call repaints nothing.
  expect(store.getState().themeRevision).toBe(1)
  setBrandOverride({ ...acme, updatedAt: '2026-02-01T00:00:00.000Z' })
  expect(store.getState().themeRevision).toBe(2)

  setPalette('jade-plum')
  expect(root.dataset).toMatchObject({ palette: 'brand-acme', brandKit: 'acme' })
  expect(root.style.get('--primary-accent')).toBe('#7C3AED')
  // The choice is stored while the brand still covers it: `jade-plum` resolves to `robins-egg`,
  // which shows once the brand goes.
  expect(storage.get(THEME_KEY)).toBe('{"paletteId":"robins-egg","themeMode":"system"}')

  setBrandOverride(null)
  expect(root.dataset).toEqual({ palette: 'robins-egg', theme: 'light' })
  expect(root.style.get('--primary-accent')).toBe('#0A8783')
  expect(told.at(-1)).toBe(root.style.get('--text-primary'))
})

test('a reset changes the palette alone', async () => {
  const store = await startPage()
  store.getState().setPalette('void-violet')
  store.getState().setThemeMode('dark')
  store.getState().setBrandOverride(acme)
  store.getState().resetToDefault()
  expect(store.getState()).toMatchObject({ paletteId: 'default', resolvedMode: 'dark', brandOverride: acme })
  expect(storage.get(THEME_KEY)).toBe('{"paletteId":"default","themeMode":"dark"}')
})

test('without a document, a storage or a back end the store still works', async () => {
  vi.unstubAllGlobals()
  vi.resetModules()
  const { useThemeStore } = await import('./themeStore')
  // Starts the watch and ends it at once; with no `matchMedia` both calls do nothing, and the mode
  // falls back to light.
  useThemeStore.getState().initTheme()()
  useThemeStore.getState().setPalette('void-violet')
  expect(useThemeStore.getState()).toMatchObject({ paletteId: 'void-violet', resolvedMode: 'light' })
})
