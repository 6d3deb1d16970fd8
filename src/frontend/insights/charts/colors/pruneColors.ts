/*
 * Reduces colour settings to what differs from the defaults, for charts and for maps. Both prune
 * functions normalize each colour, blank out default ids and leave it to `unlessEmpty` to turn an
 * empty result into undefined. The two `has…` checks rest on that undefined.
 */
import { normalizeHexColor } from '@/shared/appearance/color'
import type { ChartColorConfig, MapColorConfig } from '@/shared/insights/colorConfig'
import { withoutAbsent } from '@/shared/storedValues'

/**
 * Used from the inside out: an empty `seriesColors` becomes undefined first, and so can't keep the
 * config around it alive.
 */
const unlessEmpty = <Config extends object>(config: Config): Config | undefined => {
  const present = withoutAbsent(config)
  return Object.keys(present).length > 0 ? present : undefined
}

/**
 * Ids aren't looked up in a list, so an unknown one is kept; the resolvers fall back for it.
 */
const unless = <Id extends string>(id: Id | undefined, usual: Id): Id | undefined =>
  id && id !== usual ? id : undefined

/** Keeps only valid settings that differ from the defaults. Undefined when there are none. */
export const pruneColorConfig = (config: ChartColorConfig = {}): ChartColorConfig | undefined => {
  const pinned = Object.entries(config.seriesColors ?? {}).flatMap(([label, color]) => {
    const hex = normalizeHexColor(color)
    return hex ? [[label, hex] as const] : []
  })
  return unlessEmpty({
    paletteId: unless(config.paletteId, 'theme'),
    primaryColor: normalizeHexColor(config.primaryColor),
    secondaryColor: normalizeHexColor(config.secondaryColor),
    colorByCategory: config.colorByCategory === true || undefined,
    seriesColors: unlessEmpty(Object.fromEntries(pinned)),
  })
}

/**
 * The default ids here must match the fallbacks of `resolveMapColors`, or dropping them would
 * change the map. A custom colour goes as soon as another ramp is chosen.
 */
export const pruneMapColorConfig = (config: MapColorConfig = {}): MapColorConfig | undefined =>
  unlessEmpty({
    pinColor: normalizeHexColor(config.pinColor),
    clusterColor: normalizeHexColor(config.clusterColor),
    bubbleColor: normalizeHexColor(config.bubbleColor),
    choroplethRampId: unless(config.choroplethRampId, 'theme'),
    choroplethCustomColor:
      config.choroplethRampId === 'custom' ? normalizeHexColor(config.choroplethCustomColor) : undefined,
    heatmapRampId: unless(config.heatmapRampId, 'thermal'),
  })

export const hasCustomEncodingColors = (config?: ChartColorConfig): boolean =>
  pruneColorConfig(config) !== undefined

/**
 * A config of nothing but defaults counts as none: `{ heatmapRampId: 'thermal' }` gives false.
 */
export const hasCustomMapColors = (config?: MapColorConfig): boolean =>
  pruneMapColorConfig(config) !== undefined
