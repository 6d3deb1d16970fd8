/*
 * Computes what the tab strip looks like after a tab is opened, replaced, closed, pinned or moved.
 * The functions hold no state and leave the arrays they get untouched, so the caller has to store
 * the result. Opening, replacing and closing also settle the tab in front and the usage order,
 * which belong together and should be stored together. Pinning and moving return the strip alone,
 * and the same array when they refuse.
 */
import { pushMru } from './tabMru'
import { OVERVIEW_TAB_ID, type WorkspaceTab } from './workspaceTab'

/** The tab strip after a change, with the tab that is now in front. */
export interface TabsUpdate {
  workspaceTabs: WorkspaceTab[]
  activeTabId: string
  tabMru: string[]
}

/**
 * Compares what the tabs show and not their ids, since a candidate may come with a fresh id for
 * something already open.
 */
const showsTheSame = (tab: WorkspaceTab, candidate: WorkspaceTab): boolean => {
  switch (candidate.kind) {
    case 'table':
      return tab.kind === 'table' && tab.tableFullName === candidate.tableFullName
    case 'routine':
      return (
        tab.kind === 'routine' &&
        tab.routineKey === candidate.routineKey &&
        tab.routineKind === candidate.routineKind
      )
    case 'sql':
      return tab.kind === 'sql' && tab.sqlTabId === candidate.sqlTabId
    case 'insight':
      return tab.kind === 'insight' && tab.insightTabId === candidate.insightTabId
    case 'worksheet':
      return tab.kind === 'worksheet' && tab.worksheetId === candidate.worksheetId
    // The remaining kinds have no key of their own, so one tab of each is enough.
    default:
      return tab.kind === candidate.kind
  }
}

/** The open tab that stands for the same thing. */
const findMatchingTab = (tabs: WorkspaceTab[], candidate: WorkspaceTab): WorkspaceTab | undefined =>
  tabs.find((tab) => showsTheSame(tab, candidate))

/** The open tab shows what the candidate asks for, and keeps its id, its pin and its unsaved mark. */
const focused = (tab: WorkspaceTab, candidate: WorkspaceTab): WorkspaceTab => ({
  ...tab,
  ...candidate,
  id: tab.id,
  title: candidate.title || tab.title,
  isPinned: tab.isPinned,
  isPreview: tab.isPreview && candidate.isPreview,
  dirty: tab.dirty,
})

/**
 * Finds the index for a new tab: the first unpinned place behind the anchor, so that pinned tabs
 * stay together. With no anchor, an unknown one or no unpinned tab behind it, that is the end.
 */
const afterAnchor = (tabs: WorkspaceTab[], anchorId: string | undefined): number => {
  const anchor = tabs.findIndex((tab) => tab.id === anchorId)
  if (anchor < 0) return tabs.length
  const next = tabs.findIndex((tab, index) => index > anchor && !tab.isPinned)
  return next < 0 ? tabs.length : next
}

export const openOrFocusWorkspaceTab = (
  tabs: WorkspaceTab[],
  mru: string[],
  candidate: WorkspaceTab,
  options: { insertAfterTabId?: string } = {},
): TabsUpdate => {
  const existing = findMatchingTab(tabs, candidate)
  if (existing) {
    return {
      workspaceTabs: tabs.map((tab) => (tab === existing ? focused(tab, candidate) : tab)),
      activeTabId: existing.id,
      tabMru: pushMru(mru, existing.id),
    }
  }
  // A preview takes over at most one tab, and a pinned one is spared even if it is marked as a
  // preview.
  const replaced = candidate.isPreview
    ? tabs.find((tab) => tab.isPreview && !tab.isPinned && tab.kind === candidate.kind)
    : undefined
  // From here on the candidate's own id counts. A replaced preview's id has to leave the usage
  // order, as its tab is gone.
  return {
    workspaceTabs: replaced
      ? tabs.map((tab) => (tab === replaced ? candidate : tab))
      : tabs.toSpliced(afterAnchor(tabs, options.insertAfterTabId), 0, candidate),
    activeTabId: candidate.id,
    tabMru: pushMru(
      mru.filter((id) => id !== replaced?.id),
      candidate.id,
    ),
  }
}

/** One view turns into another at the same place, as SQL into the query wizard. */
export const replaceWorkspaceTabInPlace = (
  tabs: WorkspaceTab[],
  mru: string[],
  sourceTabId: string | undefined,
  candidate: WorkspaceTab,
): TabsUpdate => {
  const source = tabs.find((tab) => tab.id === sourceTabId)
  // The overview must stay, so the candidate is opened beside it in the usual way.
  if (!source || source.id === OVERVIEW_TAB_ID) return openOrFocusWorkspaceTab(tabs, mru, candidate)
  const replacement = { ...candidate, isPinned: source.isPinned }
  // Drops other tabs that show the same as the candidate. The source is kept even if it matches,
  // because it marks the place to fill.
  const kept = tabs.filter((tab) => tab === source || !showsTheSame(tab, candidate))
  return {
    workspaceTabs: kept.map((tab) => (tab === source ? replacement : tab)),
    activeTabId: replacement.id,
    tabMru: pushMru(
      mru.filter((id) => id !== source.id && kept.some((tab) => tab.id === id)),
      replacement.id,
    ),
  }
}

export const closeWorkspaceTab = (
  tabs: WorkspaceTab[],
  activeTabId: string,
  mru: string[],
  tabId: string,
): TabsUpdate & { closed?: WorkspaceTab } => {
  const closed = tabs.find((tab) => tab.id === tabId)
  // Without `closed` in the result, the caller can tell that nothing was closed.
  if (!closed || closed.kind === 'overview') return { workspaceTabs: tabs, activeTabId, tabMru: mru }
  const workspaceTabs = tabs.filter((tab) => tab !== closed)
  const tabMru = mru.filter((id) => id !== tabId)
  if (activeTabId !== tabId) return { workspaceTabs, activeTabId, tabMru, closed }
  // The usage order may hold ids without an open tab, so each is checked against the strip.
  // Closing b with the order b, gone, a skips gone and picks a.
  const next =
    tabMru.find((id) => workspaceTabs.some((tab) => tab.id === id)) ??
    workspaceTabs.at(-1)?.id ??
    OVERVIEW_TAB_ID
  return { workspaceTabs, activeTabId: next, tabMru: pushMru(tabMru, next), closed }
}

/** The overview, then the pinned tabs, then the others, each group in its order. */
export const togglePinWorkspaceTab = (tabs: WorkspaceTab[], tabId: string): WorkspaceTab[] => {
  const target = tabs.find((tab) => tab.id === tabId)
  if (!target || target.kind === 'overview') return tabs
  // The preview flag goes in both directions, so an unpinned tab isn't replaced by the next
  // preview.
  const next = tabs.map((tab) =>
    tab === target ? { ...tab, isPinned: !tab.isPinned, isPreview: false } : tab,
  )
  const rank = (tab: WorkspaceTab) => (tab.kind === 'overview' ? 0 : tab.isPinned ? 1 : 2)
  // `toSorted` is stable: with a and c pinned before b, unpinning a gives c, a, b.
  return next.toSorted((a, b) => rank(a) - rank(b))
}

/** The moved tab takes the target's place. Pinned and other tabs don't mix. */
export const reorderWorkspaceTabs = (
  tabs: WorkspaceTab[],
  movedTabId: string,
  targetTabId: string,
): WorkspaceTab[] => {
  const moved = tabs.find((tab) => tab.id === movedTabId)
  const target = tabs.find((tab) => tab.id === targetTabId)
  if (!moved || !target || moved === target) return tabs
  if (moved.kind === 'overview' || target.kind === 'overview') return tabs
  // An unset pin counts as unpinned, hence the conversion before comparing.
  if (Boolean(moved.isPinned) !== Boolean(target.isPinned)) return tabs
  // The index comes from the strip before the removal. In overview, a, c, b, moving a to c uses
  // index 2 of overview, c, b, which puts a behind c; a move to the left lands before the target.
  return tabs.filter((tab) => tab !== moved).toSpliced(tabs.indexOf(target), 0, moved)
}
