import type { WorkbenchView } from '@/shared/roles/workspaceParts'
import type { WorkbenchState } from './workbenchState'

type Frame = Pick<
  WorkbenchState,
  'activeView' | 'activeConnectionId' | 'catalog' | 'workspaceTabs' | 'activeTabId'
>

/** Whether a connection is worked in, rather than one being chosen. */
export const isWorkspaceOpen = ({ activeView, activeConnectionId, catalog }: Frame): boolean =>
  activeView !== 'home' && (activeConnectionId !== null || catalog !== null)

export const showWorkspaceTabs = (frame: Frame): boolean =>
  frame.activeView !== 'home' &&
  (isWorkspaceOpen(frame) ||
    frame.activeView === 'federation' ||
    frame.workspaceTabs.some(({ kind }) => kind !== 'overview'))

/** A worksheet is shown by its tab: without one in front there is none to show. */
export const shownView = (frame: Frame): WorkbenchView => {
  const { activeView, workspaceTabs, activeTabId } = frame
  const isWorksheetInFront = workspaceTabs.find(({ id }) => id === activeTabId)?.kind === 'worksheet'
  if (isWorksheetInFront && (isWorkspaceOpen(frame) || activeView === 'worksheet')) return 'worksheet'
  return activeView === 'worksheet' ? 'home' : activeView
}

/** The view ends in a line of figures and controls. */
export const hasFoot = (frame: Frame): boolean => ['home', 'grid', 'worksheet'].includes(shownView(frame))

/** A worksheet takes the assistant's room too. */
export const isDockedAiOpen = (frame: Frame & Pick<WorkbenchState, 'aiDrawerOpen'>): boolean =>
  frame.aiDrawerOpen && shownView(frame) !== 'worksheet'
