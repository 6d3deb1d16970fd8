/*
 * Checks that backgrounds turn into addresses the page can load, and into data URLs that an export
 * can embed. The address tests call the lookup functions directly. The export test first puts a
 * request table behind the page, because a custom image is read through the back end and not
 * fetched.
 */
import { expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { type BackgroundConfig, DEFAULT_BACKGROUND_CONFIG } from '@/shared/appearance/background'
import { CURATED_BACKGROUND_PRESETS, HOLIDAY_BACKGROUND_PRESETS } from '@/shared/appearance/backgroundPresets'
import {
  getPresetBackgroundUrl,
  resolveBackgroundExportDataUrl,
  resolveTileBackgroundUrl,
} from './backgroundImages'
import { resolveEffectiveBackground } from './resolveBackground'

const custom = (customAssetId: string): BackgroundConfig => ({
  ...DEFAULT_BACKGROUND_CONFIG,
  kind: 'custom',
  customAssetId,
})

// Names a preset whose file the packaged images lack, since the failing list holds the presets
// themselves.
test('every preset has its picture', () => {
  const presets = [...CURATED_BACKGROUND_PRESETS, ...HOLIDAY_BACKGROUND_PRESETS]
  expect(presets.filter((preset) => !getPresetBackgroundUrl(preset))).toEqual([])
})

// Only a missing dashboard background falls back to the record's own. In the third row the
// dashboard's default settings count as a choice, so "own" is not used and the result is null. A
// bar ignores dashboard settings.
test.each([
  ['dashboard', custom('board'), '/backgrounds/custom/board.jpg'],
  ['dashboard', undefined, '/backgrounds/custom/own.jpg'],
  ['dashboard', DEFAULT_BACKGROUND_CONFIG, null],
  ['bar', custom('board'), '/backgrounds/custom/own.jpg'],
] as const)('the card of a %s whose dashboard settings have %j shows %s', (visualType, background, url) => {
  const dashboardConfig = { animateOnLoad: true, background }
  expect(resolveTileBackgroundUrl({ visualType, background: custom('own'), dashboardConfig })).toBe(url)
})

test('an export gets the image, or goes on without it', async () => {
  const requests = new RequestTable()
  requests.handle('backgrounds', {
    readDataUrl: (id) => {
      // Stands for a request that rejects, as opposed to one answered with ok: false. Both must
      // end as null.
      if (id === 'broken') throw new Error('The disk is gone.')
      return id === 'here' ? { ok: true, dataUrl: 'data:image/jpeg;base64,AA==' } : { ok: false, error: '' }
    },
  })
  answerPageWith(requests)
  const exported = ['here', 'gone', 'broken'].map((id) =>
    resolveBackgroundExportDataUrl(resolveEffectiveBackground({ scope: 'insight', config: custom(id) })),
  )
  // Promise.all would reject if one export did, so this also proves that a failure stays inside
  // the function.
  expect(await Promise.all(exported)).toEqual(['data:image/jpeg;base64,AA==', null, null])
})
