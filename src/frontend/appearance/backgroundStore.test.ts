/*
 * Runs the background store against a stubbed local storage and a request table, with the clock
 * held at Christmas Day 2026. Each store test calls start, which loads fresh modules, hydrates the
 * store and returns helpers to read what the home view shows and what was stored. What is shown
 * comes from resolveEffectiveBackground, so the tests cover the stored choice, the holiday
 * calendar and the list of custom images together.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type HandlersOf, RequestTable } from '@/bridge/requestTable'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import type { BackgroundAsset, BackgroundConfig } from '@/shared/appearance/background'
import { getActiveAutoHoliday } from './backgrounds/holidayCalendar'
import { resolveEffectiveBackground } from './resolveBackground'

const KEY = 'vorlund.homeBackground.v1'
const style = { intensity: 'balanced', blur: false, opacity: 60 } as const
const preset = (presetId: string): BackgroundConfig => ({ kind: 'preset', presetId, ...style })
const forest = preset('scenic-forest')

const asset = (id: string): BackgroundAsset => ({
  id,
  name: id,
  mimeType: 'image/jpeg',
  ext: 'jpg',
  width: 1,
  height: 1,
  sizeBytes: 1,
  sha256: '',
  createdAt: '',
})

beforeEach(() => {
  // Month 11 is December. Noon local time leaves twelve hours to the first midnight, which the
  // timer test counts on.
  vi.useFakeTimers({ now: new Date(2026, 11, 25, 12) })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** The page as it starts on Christmas Day. */
const start = async (background: BackgroundConfig, handlers: Partial<HandlersOf<'backgrounds'>> = {}) => {
  // The store reads its preferences when its module loads and keeps its hydration promise there,
  // so without a reset the first test's state would leak into the next. Storage must be filled
  // before the import for the same reason.
  vi.resetModules()
  const storage = stubLocalStorage({ [KEY]: JSON.stringify({ background }) })
  const requests = new RequestTable()
  requests.handle('backgrounds', { listCustom: () => [asset('b'), asset('a')], ...handlers })
  // Imported after the reset, so that it shares its module instances with the store imported
  // below.
  const { answerPageWith } = await import('@/frontend/shell/testing/testBackEnd')
  answerPageWith(requests)
  const { getState } = (await import('./backgroundStore')).useBackgroundStore
  await getState().hydrate()
  // Reads the state anew at each call, so one helper serves before and after a change.
  const shown = () => {
    const { homePrefs, todayIso, regionCode, customAssets } = getState()
    const resolution = resolveEffectiveBackground({
      scope: 'home',
      homePrefs,
      activeHoliday: getActiveAutoHoliday(todayIso, regionCode),
      availableCustomIds: customAssets.map(({ id }) => id),
    })
    return 'preset' in resolution ? `${resolution.source} ${resolution.preset.label}` : resolution.source
  }
  return { getState, shown, stored: () => JSON.parse(storage.get(KEY)!) }
}

// The first two rows keep the holiday: one changes only the style, the other picks the holiday's
// own picture. The rest dismiss it, even when the pick equals what was stored. An id that no
// longer exists shows nothing, yet is stored as chosen.
test.each<[string, BackgroundConfig, string]>([
  ['another style', { ...forest, intensity: 'vivid' }, 'holiday Christmas'],
  ["the holiday's own picture", preset('scenic-holiday-christmas'), 'holiday Christmas'],
  ['another picture', preset('scenic-city'), 'preset City Skyline'],
  ['the stored picture again', forest, 'preset Forest Canopy'],
  ['a picture that no catalogue holds', preset('gone'), 'none'],
  ['an image that was deleted', { kind: 'custom', customAssetId: 'gone', ...style }, 'none'],
])('choosing %s during a holiday', async (_, choice, expected) => {
  const { getState, shown, stored } = await start(forest)
  getState().setHomeBackground(choice)
  expect(shown()).toBe(expected)
  expect(stored().background).toEqual(choice)
})

test('a hidden holiday comes back with the switch, and the next one by itself at midnight', async () => {
  const { getState, shown } = await start(forest)
  const hide = () => getState().dismissActiveHoliday('2026-scenic-holiday-christmas')
  hide()
  expect(shown()).toBe('preset Forest Canopy')
  getState().setAutoSeasonalHolidays(true)
  expect(shown()).toBe('holiday Christmas')
  hide()
  await getState().hydrate()
  // The second hydrate returns the first promise and so adds no second timer.
  expect(vi.getTimerCount()).toBe(1)
  // 36 hours from noon on the 25th is midnight on the 27th. The two extra seconds pass the timer's
  // one-second margin. New Year's is then 5 days off, the first day of its window, and Christmas
  // is 2 days past, outside its own.
  vi.advanceTimersByTime(36 * 3600_000 + 2000)
  expect(shown()).toBe("holiday New Year's")
  getState().setAutoSeasonalHolidays(false)
  expect(shown()).toBe('preset Forest Canopy')
})

test("deleting the home view's image keeps its style and the holiday above it", async () => {
  const { getState, shown, stored } = await start(
    { kind: 'custom', customAssetId: 'a', ...style },
    { deleteCustom: (id) => ({ ok: id === 'a' }) },
  )
  // A refused deletion must leave the list and the preferences alone, which the checks after the
  // second call confirm.
  expect(await getState().deleteCustomAsset('b')).toBe(false)
  expect(await getState().deleteCustomAsset('a')).toBe(true)
  expect(getState().customAssets).toEqual([asset('b')])
  expect(stored().background).toEqual({ kind: 'none', ...style })
  // Clearing the background is not a pick by the user, so it must not dismiss the holiday.
  expect(shown()).toBe('holiday Christmas')
})

test('an image that is imported again moves to the front; a failure is an answer', async () => {
  // The second import rejects with an empty message, which brings out the fallback text.
  const pickAndImport = vi
    .fn()
    .mockReturnValueOnce({ ok: true, asset: asset('a') })
    .mockRejectedValue(new Error())
  const { getState } = await start(forest, { pickAndImport })
  await getState().pickAndUploadCustom()
  expect(await getState().pickAndUploadCustom()).toEqual({
    ok: false,
    error: 'Failed to import background image.',
  })
  // The list started as b, a. The import moved a to the front without doubling it, and the failed
  // one changed nothing.
  expect(getState()).toMatchObject({ uploading: false, customAssets: [{ id: 'a' }, { id: 'b' }] })
})

// The first file claims to be a PNG, so only its name gives it away, in capitals. The second is
// one byte over the limit.
test.each([
  [new File([''], 'photo.SVG', { type: 'image/png' }), 'SVG files are not supported.'],
  [new File([new Uint8Array(15 * 1024 * 1024 + 1)], 'photo.png'), 'Image exceeds the 15 MB limit.'],
])('a dropped file that would be refused is not sent (%#)', async (file, error) => {
  const { getState } = await start(forest)
  expect(await getState().uploadCustomFile(file)).toEqual({
    ok: false,
    error: expect.stringContaining(error),
  })
})
