import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import { DEFAULT_DECOMP_CONFIG } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DecompConfig } from '@/shared/insights/decompConfig'
import type { InsightDefinition } from '@/shared/insights/insightDefinition'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { MapConfig } from '@/shared/insights/mapConfig'
import {
  DEFAULT_SCORECARD_CONFIG,
  normalizeScorecardConfig,
} from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { InsightVisualType, VisualType } from '@/shared/insights/visualType'

/** How rows are drawn: what an insight and a dashboard's tile have in common. */
export interface VisualSettings extends Omit<InsightDefinition, 'source' | 'filters'> {
  visualType: VisualType
}

/** What one gesture changes. A member that is named without a value is cleared. */
export interface VisualPatch {
  encoding?: Partial<InsightEncoding>
  mapConfig?: Partial<MapConfig>
  decompConfig?: Partial<DecompConfig>
  calendarConfig?: Partial<CalendarConfig>
  scorecardConfig?: Partial<ScorecardConfig>
}

/** In the studio a gesture may also switch to another visual, after all else. */
export interface StudioPatch extends VisualPatch {
  visualType?: InsightVisualType
}

export interface EditOptions {
  /** False for what isn't worth a save, such as the part of a map in view. Absent: true. */
  markDirty?: boolean
}

export const getBasemap = (isStreetBasemapEnabled: boolean): MapConfig['basemap'] =>
  isStreetBasemapEnabled ? 'online_street' : 'offline_vector'

/** A map's own settings, else those with which it starts. */
export const getEffectiveMapConfig = (
  { visualType, mapConfig }: VisualSettings,
  isStreetBasemapEnabled: boolean,
): MapConfig =>
  mapConfig ?? {
    scope: 'auto',
    mode: visualType === 'geo_points' ? 'clusters' : 'choropleth',
    basemap: getBasemap(isStreetBasemapEnabled),
  }

/** A map's settings but for the part in view and the streets below it, which are not worth a save. */
export const getMapContent = (settings: VisualSettings): MapConfig => {
  const { viewport, basemap, ...content } = getEffectiveMapConfig(settings, false)
  return content
}

/** Settings that the patch doesn't name stay the very same, so that nothing is computed from them again. */
export const applyVisualPatch = <Settings extends VisualSettings>(
  settings: Settings,
  { encoding, mapConfig, decompConfig, calendarConfig, scorecardConfig }: VisualPatch,
  isStreetBasemapEnabled = false,
): Settings => ({
  ...settings,
  ...(encoding && { encoding: { ...settings.encoding, ...encoding } }),
  ...(mapConfig && {
    mapConfig: { ...getEffectiveMapConfig(settings, isStreetBasemapEnabled), ...mapConfig },
  }),
  ...(decompConfig && {
    decompConfig: { ...(settings.decompConfig ?? DEFAULT_DECOMP_CONFIG), ...decompConfig },
  }),
  ...(calendarConfig && {
    calendarConfig: normalizeCalendarConfig({ ...settings.calendarConfig, ...calendarConfig }),
  }),
  ...(scorecardConfig && {
    scorecardConfig: normalizeScorecardConfig({
      ...(settings.scorecardConfig ?? DEFAULT_SCORECARD_CONFIG),
      ...scorecardConfig,
    }),
  }),
})

const merged = <Part extends object>(first?: Part, second?: Part): Part | undefined =>
  first && second ? { ...first, ...second } : (first ?? second)

/** One patch that does what the two do in turn. */
export const mergeVisualPatches = (first: VisualPatch, second: VisualPatch): VisualPatch => ({
  encoding: merged(first.encoding, second.encoding),
  mapConfig: merged(first.mapConfig, second.mapConfig),
  decompConfig: merged(first.decompConfig, second.decompConfig),
  calendarConfig: merged(first.calendarConfig, second.calendarConfig),
  scorecardConfig: merged(first.scorecardConfig, second.scorecardConfig),
})
