interface PresetImage {
  id: string
  label: string
  filename: string
  /** In dark mode. Bright paper would shine through whatever lies on it. */
  darkFilename?: string
}

interface CuratedBackgroundPreset extends PresetImage {
  category: 'curated'
  badge?: string
}

export interface HolidayBackgroundPreset extends PresetImage {
  category: 'holiday'
  /** Shown on the home view while the holiday lasts. */
  greeting: string
  /** Whether the holiday may dress the home view by itself. */
  autoApplyOnHome: boolean
  /** Where it is observed, Great Britain being "UK"; absent: everywhere. */
  regions?: readonly string[]
}

/** An image that comes with the program. */
export type BackgroundPreset = CuratedBackgroundPreset | HolidayBackgroundPreset

const curated = (name: string, label: string, badge?: string): CuratedBackgroundPreset => ({
  id: `scenic-${name}`,
  label,
  category: 'curated',
  filename: `scenic-${name}.jpg`,
  ...(badge && { badge }),
})

const holiday = (
  name: string,
  label: string,
  greeting: string,
  autoApplyOnHome: boolean,
  regions?: readonly string[],
): HolidayBackgroundPreset => ({
  id: `scenic-holiday-${name}`,
  label,
  category: 'holiday',
  filename: `scenic-holiday-${name}.jpg`,
  greeting,
  autoApplyOnHome,
  ...(regions && { regions }),
})

const DARK_PAPER = 'scenic-editorial-obsidian.jpg'

export const CURATED_BACKGROUND_PRESETS: readonly CuratedBackgroundPreset[] = [
  curated('city', 'City Skyline'),
  curated('mountain', 'Mountains'),
  curated('desert', 'Desert'),
  curated('work', 'Workspace'),
  curated('computers', 'Studio Desk'),
  curated('sunrise', 'Sunrise'),
  curated('aurora', 'Aurora'),
  curated('beach', 'Ocean'),
  curated('travel', 'Travel'),
  curated('startup', 'Startup'),
  curated('forest', 'Forest Canopy'),
  curated('gradient', 'Abstract Mesh'),
  { ...curated('editorial-paper', 'Warm Paper', 'Editorial'), darkFilename: DARK_PAPER },
  curated('editorial-obsidian', 'Obsidian Silk', 'Editorial'),
  { ...curated('editorial-linen', 'Nordic Linen', 'Editorial'), darkFilename: DARK_PAPER },
]

export const HOLIDAY_BACKGROUND_PRESETS: readonly HolidayBackgroundPreset[] = [
  holiday('newyears', "New Year's", 'Happy New Year!', true),
  holiday('valentines', "Valentine's Day", "Happy Valentine's Day", false),
  holiday('stpatricks', "St. Patrick's Day", "Happy St. Patrick's Day", true, [
    'US',
    'CA',
    'IE',
    'UK',
    'AU',
    'NZ',
  ]),
  holiday('easter', 'Easter', 'Happy Easter', false),
  holiday('mothersday', "Mother's Day", "Happy Mother's Day", false, ['US', 'CA', 'AU', 'NZ']),
  holiday('memorialday', 'Memorial Day', 'Remember & Honor', true, ['US']),
  holiday('fathersday', "Father's Day", "Happy Father's Day", false, ['US', 'CA', 'UK', 'IE']),
  holiday('canadaday', 'Canada Day', 'Happy Canada Day!', true, ['CA']),
  holiday('july4', 'Independence Day', 'Happy 4th of July!', true, ['US']),
  holiday('laborday', 'Labor Day', 'Happy Labor Day', true, ['US', 'CA']),
  holiday('halloween', 'Halloween', 'Happy Halloween', true),
  holiday('veteransday', 'Veterans Day', 'Thank You, Veterans', true, ['US', 'CA', 'UK', 'AU', 'NZ']),
  holiday('thanksgiving', 'Thanksgiving', 'Happy Thanksgiving', true, ['US', 'CA']),
  holiday('hanukkah', 'Hanukkah', 'Happy Hanukkah', true),
  holiday('christmas', 'Christmas', 'Happy Holidays', true),
]

const ALL_BACKGROUND_PRESETS: readonly BackgroundPreset[] = [
  ...CURATED_BACKGROUND_PRESETS,
  ...HOLIDAY_BACKGROUND_PRESETS,
]

const PRESET_BY_ID = new Map(ALL_BACKGROUND_PRESETS.map((preset) => [preset.id, preset]))

export const getBackgroundPresetById = (id: unknown): BackgroundPreset | undefined =>
  typeof id === 'string' ? PRESET_BY_ID.get(id.trim()) : undefined
