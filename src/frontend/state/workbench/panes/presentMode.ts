/*
 * Works out the next state for entering and leaving present mode, without touching a store.
 * Entering puts the former state into a snapshot; leaving spreads the snapshot back and clears it,
 * so whatever changed in between is dropped. A repeated entry keeps the first snapshot.
 */
import type { InsightsPanes, WorkbenchPanes } from './panes'

interface WindowPresentation extends WorkbenchPanes {
  presentMode: boolean
  presentModeSnapshot: WorkbenchPanes | null
}

/** Entering hides the panes; leaving puts back what was there before. */
export const transitionPresentMode = (
  { presentMode, sidebarCollapsed, aiDrawerOpen, presentModeSnapshot }: WindowPresentation,
  wanted: boolean,
): WindowPresentation => {
  // Entering twice would otherwise record the panes while they are hidden, and leaving would
  // restore a folded sidebar and a closed drawer.
  if (presentMode === wanted) return { presentMode, sidebarCollapsed, aiDrawerOpen, presentModeSnapshot }
  const now = { sidebarCollapsed, aiDrawerOpen }
  return wanted
    ? { presentMode: true, sidebarCollapsed: true, aiDrawerOpen: false, presentModeSnapshot: now }
    : { presentMode: false, ...(presentModeSnapshot ?? now), presentModeSnapshot: null }
}

interface InsightsPresentation extends InsightsPanes {
  snapshot: InsightsPanes | null
}

/**
 * There is no flag for the current mode here: an existing snapshot wins over the current values.
 * Leaving without one keeps the panes as they are.
 */
export const transitionInsightsPresentMode = (
  { fields, showMe, snapshot }: InsightsPresentation,
  presentMode: boolean,
): InsightsPresentation =>
  presentMode
    ? { fields: false, showMe: false, snapshot: snapshot ?? { fields, showMe } }
    : { ...(snapshot ?? { fields, showMe }), snapshot: null }

interface DashboardPresentation {
  viewMode: 'view' | 'edit'
  snapshot: 'view' | 'edit' | null
}

/**
 * A dashboard in 'edit' is presented as 'view' and goes back to 'edit' afterwards.
 */
export const transitionDashboardPresentMode = (
  { viewMode, snapshot }: DashboardPresentation,
  presentMode: boolean,
): DashboardPresentation =>
  presentMode
    ? { viewMode: 'view', snapshot: snapshot ?? viewMode }
    : { viewMode: snapshot ?? viewMode, snapshot: null }
