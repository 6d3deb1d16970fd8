import type { VisualType } from '@/shared/insights/visualType'
import type { WorkspaceTab } from './workspaceTab'

/** What a tab shows of the thing it stands for. */
interface TabLabel {
  title?: string
  dirty?: boolean
  isPreview?: boolean
  isRevealed?: boolean
  isDraft?: boolean
  visualHint?: VisualType
}

/** The strip stays the same list while nothing in it changes, so that typing doesn't draw it anew. */
export const labelTabs = (
  tabs: WorkspaceTab[],
  isMeant: (tab: WorkspaceTab) => boolean,
  label: TabLabel,
): WorkspaceTab[] => {
  const differs = (tab: WorkspaceTab) =>
    Object.entries(label).some(([field, value]) => (Reflect.get(tab, field) ?? false) !== value)
  return tabs.some((tab) => isMeant(tab) && differs(tab))
    ? tabs.map((tab) => (isMeant(tab) ? { ...tab, ...label } : tab))
    : tabs
}
