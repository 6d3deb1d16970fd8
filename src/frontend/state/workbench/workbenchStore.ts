/*
 * Creates the window's single Zustand store and wires up the functions that depend on it. The
 * store object is the initial state with groups of actions spread over it, so the groups share one
 * state and reach each other's data through the same `set` and `get`. Once the store exists, the
 * calls at the bottom each receive it, or a lookup that reads from it. They run once, when the
 * module is first loaded.
 */
import { create } from 'zustand'
import { findTablesWith } from '@/frontend/common/knownTables'
import type { WorkbenchStore } from './actionGroup'
import { createConnectionActions } from './connections/connectionActions'
import { findTable } from './connections/findInCatalog'
import { keepLastChoice } from './connections/keepLastChoice'
import { createDialogActions } from './dialogActions'
import { createFrameActions } from './frameActions'
import { createHandOffActions } from './handOffs/handOffActions'
import { INITIAL_STATE } from './initialState'
import { createPaneActions } from './panes/paneActions'
import { createSampleActions } from './sampleActions'
import { createSavedQueryActions } from './savedQueries/savedQueryActions'
import { createSelectionActions } from './selectionActions'
import { answerParameters } from './sql/promptForParameters'
import { createSqlActions } from './sql/sqlActions'
import { createTableGridActions } from './tableGrid/tableGridActions'
import { followInsights } from './tabs/followInsights'
import { followSavedQueries } from './tabs/followSavedQueries'
import { followWizard } from './tabs/followWizard'
import { followWorksheets } from './tabs/followWorksheets'
import { countMoves, setBehindFront } from './tabs/lateOpening'
import { revealOpenedTabs } from './tabs/revealTabs'
import { createTabActions } from './tabs/tabActions'
import { createWizardActions } from './wizard/wizardActions'

/** What belongs to the window as a whole: the connection, the tabs, and what they show. */
export const useWorkbenchStore = create<WorkbenchStore>((setState, get) => {
  // The action groups get this wrapped setter, not the raw `setState`. Code that calls
  // `useWorkbenchStore.setState` from outside goes past the wrapper.
  const set = setBehindFront(setState)
  // Later spreads win: an action that reuses a name from the initial state or an earlier group
  // silently replaces it.
  return {
    ...INITIAL_STATE,
    ...createFrameActions(set, get),
    ...createDialogActions(set, get),
    ...createPaneActions(set, get),
    ...createConnectionActions(set, get),
    ...createSampleActions(set, get),
    ...createSelectionActions(set, get),
    ...createTableGridActions(set, get),
    ...createTabActions(set, get),
    ...createSavedQueryActions(set, get),
    ...createSqlActions(set, get),
    ...createWizardActions(set, get),
    ...createHandOffActions(set, get),
  }
})

answerParameters(useWorkbenchStore)
// The state is read on each call, not captured here, so a lookup sees the catalog of that moment.
findTablesWith((connectionId, fullName) => {
  const { catalog } = useWorkbenchStore.getState()
  // With no catalog loaded, or one that belongs to another connection, the answer is `undefined`,
  // not a table from the wrong database.
  return catalog?.connectionId === connectionId ? findTable(catalog, { fullName }) : undefined
})
followInsights(useWorkbenchStore)
followSavedQueries(useWorkbenchStore)
followWizard(useWorkbenchStore)
followWorksheets(useWorkbenchStore)
revealOpenedTabs(useWorkbenchStore)
keepLastChoice(useWorkbenchStore)
countMoves(useWorkbenchStore)
