import type { StoreApi } from 'zustand'
import type { InsightsActions } from './insightsActions'
import type { InsightsState } from './insightsState'

export type InsightsStore = InsightsState & InsightsActions

type Store = StoreApi<InsightsStore>
export type SetInsights = Store['setState']
export type GetInsights = Store['getState']

/** Actions that belong together, in a file of their own. Each reads the state when it runs. */
export type InsightActionGroup<Actions> = (set: SetInsights, get: GetInsights) => Actions
