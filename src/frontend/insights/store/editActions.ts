import { clearShelves } from '@/frontend/insights/drafts/clearShelves'
import { getBasemap } from '@/frontend/insights/drafts/getBasemap'
import { switchVisualType } from '@/frontend/insights/drafts/switchVisualType'
import { persistStreetBasemapPreference } from '@/frontend/insights/source/streetBasemapPreference'
import { normalizeBackgroundConfig } from '@/shared/appearance/normalizeBackgroundConfig'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import { DEFAULT_DECOMP_CONFIG } from '@/shared/insights/configs/normalizeDecompConfig'
import type { GeoRole } from '@/shared/insights/fieldOverride'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { MapConfig } from '@/shared/insights/mapConfig'
import {
  DEFAULT_SCORECARD_CONFIG,
  normalizeScorecardConfig,
} from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { InsightActionGroup } from './actionGroup'
import type { InsightSession } from './insightSession'
import type { EditActions, EditOptions } from './insightsActions'
import type { InsightsState } from './insightsState'
import { loadRecognition } from './loadRecognition'
import { changeHome } from './sessions'

const edited = (draft: InsightRecord) => ({ draft, dirty: true, hasEdits: true })

const bindPlace = (geoRole: GeoRole | undefined, field: string): Partial<MapConfig> => {
  if (!geoRole || geoRole === 'none') return {}
  if (geoRole === 'latitude') return { latField: field }
  return geoRole === 'longitude' ? { lonField: field } : { locationField: field, locationRole: geoRole }
}

export const createEditActions: InsightActionGroup<EditActions> = (set, get) => {
  const edit = (
    change: (draft: InsightRecord, state: InsightsState) => Partial<InsightRecord>,
    { markDirty = true }: EditOptions = {},
  ) =>
    set((state) => {
      if (!state.draft) return state
      const draft = { ...state.draft, ...change(state.draft, state) }
      return markDirty ? edited(draft) : { draft }
    })

  return {
    updateDraft: (patch) => edit(() => patch),
    updateEncoding: (patch) => edit(({ encoding }) => ({ encoding: { ...encoding, ...patch } })),
    addFilter: (filter) => edit(({ filters }) => ({ filters: [...filters, filter] })),
    updateFilter: (filterId, patch) =>
      edit(({ filters }) => ({
        filters: filters.map((filter) => (filter.id === filterId ? { ...filter, ...patch } : filter)),
      })),
    removeFilter: (filterId) =>
      edit(({ filters }) => ({ filters: filters.filter(({ id }) => id !== filterId) })),
    setDraftBackground: (background) => edit(() => ({ background: normalizeBackgroundConfig(background) })),

    setVisualType: (visualType) => edit((draft, state) => switchVisualType(draft, visualType, state)),
    clearShelves: () => edit(clearShelves),

    updateMapConfig: (patch, options) =>
      edit(({ visualType, mapConfig }, { streetBasemapEnabled }) => {
        const base: MapConfig = mapConfig ?? {
          scope: 'auto',
          mode: visualType === 'geo_points' ? 'clusters' : 'choropleth',
          basemap: getBasemap(streetBasemapEnabled),
        }
        return { mapConfig: { ...base, ...patch } }
      }, options),
    updateDecompConfig: (patch, options) =>
      edit(
        ({ decompConfig = DEFAULT_DECOMP_CONFIG }) => ({ decompConfig: { ...decompConfig, ...patch } }),
        options,
      ),
    updateCalendarConfig: (patch, options) =>
      edit(
        ({ calendarConfig }) => ({
          calendarConfig: normalizeCalendarConfig({ ...calendarConfig, ...patch }),
        }),
        options,
      ),
    updateScorecardConfig: (patch, options) =>
      edit(
        ({ scorecardConfig = DEFAULT_SCORECARD_CONFIG }) => ({
          scorecardConfig: normalizeScorecardConfig({ ...scorecardConfig, ...patch }),
        }),
        options,
      ),

    overrideFieldClassification: async (columnName, override) => {
      edit(({ mapConfig, fieldOverrides }) => ({
        fieldOverrides: { ...fieldOverrides, [columnName]: { ...fieldOverrides?.[columnName], ...override } },
        mapConfig: mapConfig && { ...mapConfig, ...bindPlace(override.geoRole, columnName) },
      }))
      const { homeId, dataset } = get()
      if (!dataset) return
      const { classifyFields } = await loadRecognition()
      const reclassify = ({ draft, dataset }: InsightSession) =>
        dataset
          ? { classifiedFields: classifyFields(dataset.columns, dataset.rows, draft.fieldOverrides) }
          : {}
      set((state) => changeHome(state, homeId, reclassify))
    },

    setStreetBasemapEnabled: (isEnabled) => {
      persistStreetBasemapPreference(isEnabled)
      const basemap = getBasemap(isEnabled)
      set(({ draft }) => ({
        streetBasemapEnabled: isEnabled,
        ...(draft?.mapConfig && { draft: { ...draft, mapConfig: { ...draft.mapConfig, basemap } } }),
      }))
    },
  }
}
