/*
 * Builds the store actions that change the draft of the working insight: its shelves, filters,
 * visual type, settings and field classification. Draft changes pass through changeDraft, which
 * merges a partial change and either marks the draft as edited or, with `markDirty: false`,
 * carries the change into the tried visual as well. Changes to the visual are gathered in
 * updateVisual, so that a patch and a new visual type land in one state update. Work that finishes
 * later, such as an undo or a reclassification, finds its insight again by `homeId`, because
 * another one may be in front by then.
 */
import { clearShelves } from '@/frontend/insights/drafts/clearShelves'
import { nameByShelves } from '@/frontend/insights/drafts/nameByShelves'
import { tryVisualType, undoChange } from '@/frontend/insights/drafts/tryVisualType'
import { persistStreetBasemapPreference } from '@/frontend/insights/source/streetBasemapPreference'
import { applyVisualPatch, type EditOptions, getBasemap } from '@/frontend/insights/visuals/visualPatch'
import { offerUndo } from '@/frontend/shell/toasts'
import { normalizeBackgroundConfig } from '@/shared/appearance/normalizeBackgroundConfig'
import type { GeoRole } from '@/shared/insights/fieldOverride'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { MapConfig } from '@/shared/insights/mapConfig'
import { settlePercentage } from '@/shared/insights/recognition/shelfMeasure'
import type { InsightVisualType } from '@/shared/insights/visualType'
import type { InsightActionGroup } from './actionGroup'
import type { InsightSession } from './insightSession'
import type { EditActions } from './insightsActions'
import type { InsightsState } from './insightsState'
import { loadRecognition } from './loadRecognition'
import { markEdited } from './markEdited'
import { changeHome } from './sessions'

/**
 * Any role other than latitude or longitude goes into locationField together with the role itself.
 * Without a role, or with 'none', the patch is empty, so an earlier binding stays as it is.
 */
const bindPlace = (geoRole: GeoRole | undefined, field: string): Partial<MapConfig> => {
  if (!geoRole || geoRole === 'none') return {}
  if (geoRole === 'latitude') return { latField: field }
  return geoRole === 'longitude' ? { lonField: field } : { locationField: field, locationRole: geoRole }
}

type DraftChange = (draft: InsightRecord, state: InsightsState) => Partial<InsightRecord>

/**
 * The result of `change` is merged one level deep, so nested objects and arrays have to come back
 * whole. Without a draft the patch is empty and the state stays as it was.
 */
const changeDraft = (
  state: InsightsState,
  change: DraftChange,
  { markDirty = true }: EditOptions = {},
): Partial<InsightsState> => {
  const { draft, tried } = state
  if (!draft) return {}
  const changed = nameByShelves(draft, { ...draft, ...change(draft, state) })
  if (markDirty) return markEdited({ ...state, draft }, changed)
  // Counts as part of the tried visual, so going back still restores the user's own settings.
  const adapted = tried && { ...tried.adapted, ...change(tried.adapted, state) }
  // By now the change has run twice, on the draft and on the adapted copy, so it must have no side
  // effects. Without a tried visual `adapted` is null, and `tried` stays null.
  return { draft: changed, tried: adapted && { ...tried, adapted } }
}

const showAs = (state: InsightsState, visualType: InsightVisualType): Partial<InsightsState> => {
  if (!state.draft) return {}
  const { draft, tried } = tryVisualType(state.draft, state.tried, visualType, state)
  // `tried` comes last, so that the value from tryVisualType wins over one that markEdited may
  // return.
  return { ...markEdited({ ...state, draft: state.draft }, draft), tried }
}

export const createEditActions: InsightActionGroup<EditActions> = (set, get) => {
  const edit = (change: DraftChange) => set((state) => changeDraft(state, change))

  const updateVisual: EditActions['updateVisual'] = ({ visualType, ...patch }, options) =>
    set((state) => {
      const y = patch.encoding?.y?.map((item) => settlePercentage(item, state.classifiedFields))
      const settled = y ? { ...patch, encoding: { ...patch.encoding, y } } : patch
      const patchDraft = (draft: InsightRecord) =>
        applyVisualPatch(draft, settled, state.streetBasemapEnabled)
      const patched = changeDraft(state, patchDraft, options)
      // The type is switched on top of the patched state, so an encoding sent in the same gesture
      // is what the new visual adapts. This step goes through markEdited even if the options say
      // `markDirty: false`.
      return visualType ? { ...patched, ...showAs({ ...state, ...patched }, visualType) } : patched
    })

  const takeOut = (message: string, change: DraftChange) => {
    // Taken before the change: the undo needs the draft and the tried visual from before the
    // removal, and the next get() already sees the result.
    const { homeId, draft: own, tried } = get()
    set((state) => ({ ...changeDraft(state, change), tried: null }))
    const { draft: adapted } = get()
    if (!own || !adapted) return
    // Works on the session's draft at the time of the undo and hands both snapshots to undoChange,
    // instead of simply putting the old draft back. A visual tried since the removal takes
    // precedence over the earlier one.
    const restore = (session: InsightSession) => ({
      ...markEdited(session, undoChange(session.draft, { own, adapted })),
      tried: session.tried ?? tried,
    })
    offerUndo(message, () => set((state) => changeHome(state, homeId, restore)))
  }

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
    // Bypasses changeDraft, so a choice in a legend doesn't mark the draft as edited.
    chooseInLegend: (visualId, choice) =>
      set(({ legends }) => ({ legends: { ...legends, [visualId]: { ...legends[visualId], ...choice } } })),

    setVisualType: (visualType) => updateVisual({ visualType }),
    clearShelves: () => takeOut('Cleared all shelves', clearShelves),
    clearMetrics: () =>
      takeOut('Cleared all metrics', (draft) =>
        applyVisualPatch({ ...draft, ...clearShelves(draft) }, { scorecardConfig: { metrics: [] } }),
      ),

    updateMapConfig: (mapConfig, options) => updateVisual({ mapConfig }, options),
    updateDecompConfig: (decompConfig, options) => updateVisual({ decompConfig }, options),
    updateCalendarConfig: (calendarConfig, options) => updateVisual({ calendarConfig }, options),
    updateScorecardConfig: (scorecardConfig, options) => updateVisual({ scorecardConfig }, options),

    overrideFieldClassification: async (columnName, override) => {
      edit(({ mapConfig, fieldOverrides }) => ({
        fieldOverrides: { ...fieldOverrides, [columnName]: { ...fieldOverrides?.[columnName], ...override } },
        mapConfig: mapConfig && { ...mapConfig, ...bindPlace(override.geoRole, columnName) },
      }))
      // Read before the wait, since the user may switch tabs while the classifier loads. Without a
      // dataset there is nothing to classify yet; rows that arrive later are classified with the
      // draft's overrides.
      const { homeId, dataset } = get()
      if (!dataset) return
      const { classifyFields } = await loadRecognition()
      // Takes draft and dataset from the session after the wait, so newer rows and further
      // overrides are included.
      const reclassify = ({ draft, dataset }: InsightSession) =>
        dataset
          ? { classifiedFields: classifyFields(dataset.columns, dataset.rows, draft.fieldOverrides) }
          : {}
      set((state) => changeHome(state, homeId, reclassify))
    },

    setStreetBasemapEnabled: (isEnabled) => {
      persistStreetBasemapPreference(isEnabled)
      const basemap = getBasemap(isEnabled)
      const switchBasemap: DraftChange = ({ mapConfig }) => ({
        mapConfig: mapConfig && { ...mapConfig, basemap },
      })
      // The preference is set even without a draft, when changeDraft contributes nothing.
      // Switching the basemap doesn't count as an edit.
      set((state) => ({
        ...changeDraft(state, switchBasemap, { markDirty: false }),
        streetBasemapEnabled: isEnabled,
      }))
    },
  }
}
