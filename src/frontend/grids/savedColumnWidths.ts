import { readPreference, writePreference } from '@/frontend/shell/preferences'
import {
  type ColumnWidths,
  clearSavedColumnWidths,
  parseResultColumnWidthsStore,
  type ResultColumnWidthsStore,
  serializeResultColumnWidthsStore,
  setSavedColumnWidths,
} from '@/shared/grid/widths/resultColumnWidths'

const PREFERENCE = 'resultColumnWidths'

/** Read afresh each time, so that grids never undo what another one saved. */
const readStore = () => parseResultColumnWidthsStore(readPreference(PREFERENCE))

const changeStore = (change: (store: ResultColumnWidthsStore) => ResultColumnWidthsStore) => {
  const store = readStore()
  const changed = change(store)
  if (changed !== store) writePreference(PREFERENCE, serializeResultColumnWidthsStore(changed))
}

/** The user's own widths; a grid without a key keeps none. */
export const loadSavedWidthsForKey = (gridKey: string | undefined): ColumnWidths | undefined =>
  gridKey ? readStore().get(gridKey) : undefined

export const persistWidthsForKey = (gridKey: string | undefined, widths: ColumnWidths): void => {
  if (gridKey) changeStore((store) => setSavedColumnWidths(store, gridKey, widths))
}

export const removePersistedWidthsForKey = (gridKey: string | undefined): void => {
  if (gridKey) changeStore((store) => clearSavedColumnWidths(store, gridKey))
}
