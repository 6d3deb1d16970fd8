import { expect, test } from 'vitest'
import { getBackgroundPresetById } from './backgroundPresets'
import { normalizeBackgroundConfig } from './normalizeBackgroundConfig'

const plain = { intensity: 'balanced', blur: false }

test.each([
  ['a text', 'none', { kind: 'none', ...plain }],
  ['a list', ['preset'], { kind: 'none', ...plain }],
  [
    'a preset with blanks around its id',
    { kind: 'preset', presetId: ' scenic-city ', intensity: 'vivid', customAssetId: 'x', blur: true },
    { kind: 'preset', presetId: 'scenic-city', intensity: 'vivid', blur: true },
  ],
  [
    'an unknown preset',
    { kind: 'preset', presetId: 'scenic-unknown' },
    { kind: 'preset', presetId: 'scenic-unknown', ...plain },
  ],
  [
    'a preset without an id keeps its style',
    { kind: 'preset', presetId: ' ', intensity: 'subtle', blur: true, opacity: 55.5, tint: 'midnight' },
    { kind: 'none', intensity: 'subtle', blur: true, opacity: 56, tint: 'midnight' },
  ],
  [
    'an image of the user’s own with a style that is none',
    { kind: 'custom', customAssetId: 'a1', intensity: 'Vivid', blur: 'true', opacity: '50', tint: 'rose' },
    { kind: 'custom', customAssetId: 'a1', ...plain },
  ],
])('%s', (_, value, config) => {
  expect(normalizeBackgroundConfig(value)).toStrictEqual(config)
})

test.each([
  [9.4, 10],
  [-5, 10],
  [99.4, 99],
  [99.5, undefined],
  [150, undefined],
  [Number.NaN, undefined],
])('an opacity of %s is kept as %s', (opacity, kept) => {
  expect(normalizeBackgroundConfig({ opacity }).opacity).toBe(kept)
})

test('presets are found by their exact id', () => {
  expect(getBackgroundPresetById(' scenic-city ')?.label).toBe('City Skyline')
  expect(getBackgroundPresetById('Scenic-city')).toBeUndefined()
})
