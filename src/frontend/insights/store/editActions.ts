import { clearShelves } from '@/frontend/insights/drafts/clearShelves'
import { switchVisualType } from '@/frontend/insights/drafts/switchVisualType'
import { persistStreetBasemapPreference } from '@/frontend/insights/source/streetBasemapPreference'
import { applyVisualPatch, type EditOptions, getBasemap } from '@/frontend/insights/visuals/visualPatch'
import { normalizeBackgroundConfig } from '@/shared/appearance/normalizeBackgroundConfig'
import type { GeoRole } from '@/shared/insights/fieldOverride'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { InsightActionGroup } from './actionGroup'
import type { InsightSession } from './insightSession'
import type { EditActions } from './insightsActions'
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

  const updateVisual: EditActions['updateVisual'] = ({ visualType, ...patch }, options) =>
    edit((draft, state) => {
      const patched = applyVisualPatch(draft, patch, state.streetBasemapEnabled)
      return visualType ? switchVisualType(patched, visualType, state) : patched
    }, options)

  return {
    updateDraft: (patch) => edit(() => patch),
    updateVisual,
    updateEncoding: (encoding) => updateVisual({ encoding }),
    addFilter: (filter) => edit(({ filters }) => ({ filters: [...filters, filter] })),
    updateFilter: (filterId, patch) =>
      edit(({ filters }) => ({
        filters: filters.map((filter) => (filter.id === filterId ? { ...filter, ...patch } : filter)),
      })),
    removeFilter: (filterId) =>
      edit(({ filters }) => ({ filters: filters.filter(({ id }) => id !== filterId) })),
    setDraftBackground: (background) => edit(() => ({ background: normalizeBackgroundConfig(background) })),

    setVisualType: (visualType) => updateVisual({ visualType }),
    clearShelves: () => edit(clearShelves),

    updateMapConfig: (mapConfig, options) => updateVisual({ mapConfig }, options),
    updateDecompConfig: (decompConfig, options) => updateVisual({ decompConfig }, options),
    updateCalendarConfig: (calendarConfig, options) => updateVisual({ calendarConfig }, options),
    updateScorecardConfig: (scorecardConfig, options) => updateVisual({ scorecardConfig }, options),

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
