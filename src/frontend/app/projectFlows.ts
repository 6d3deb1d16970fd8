import type { ComponentProps } from 'react'
import { getRevealAction } from '@/frontend/common/getRevealAction'
import type { OpenProjectModal } from '@/frontend/projects/OpenProjectModal'
import { listCounts, listFirstThree } from '@/frontend/projects/projectTexts'
import { showToast } from '@/frontend/shell/toasts'
import { mayLeaveWorkspace } from '@/frontend/state/workbench/connections/connectionChange'
import { resetWorkspace } from '@/frontend/state/workbench/connections/resetWorkspace'
import { mayEndTransaction } from '@/frontend/state/workbench/connections/userSessions'
import { findSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { ask } from '@/frontend/ui/overlay/confirm'
import { plural } from '@/shared/counts'
import type { ProjectSummaryCounts, SavedProject } from '@/shared/projects/projectExport'
import type { ProjectImportResult } from '@/shared/projects/projectImport'

const { getState: get, setState: set } = useWorkbenchStore

/** "2 connections, 1 query": what isn't there isn't named. */
const describeCounts = (counts: ProjectSummaryCounts) =>
  listCounts(counts)
    .flatMap(({ count, text }) => (count > 0 ? [text] : []))
    .join(', ')

export const handleProjectSaved = ({ fileName, filePath, summaryCounts }: SavedProject): void => {
  const details = describeCounts(summaryCounts)
  showToast(
    `Saved "${fileName}"${details && ` (${details})`}`,
    'success',
    getRevealAction(get().platform, filePath),
  )
}

/** The saved item that a tab shows. */
const savedIdOf = (tab: WorkspaceTab, state: WorkbenchState): string | null | undefined => {
  switch (tab.kind) {
    case 'sql':
      return findSqlTab(state, tab.sqlTabId)?.savedQueryId
    case 'wizard':
      return state.wizardSavedQueryId
    case 'insight':
      return tab.insightTabId
    case 'worksheet':
      return tab.worksheetId
    default:
      return null
  }
}

/** Before the import: afterwards, saving an open tab would write over what a merge has brought. */
export const askBeforeImport: ComponentProps<typeof OpenProjectModal>['askBeforeImport'] = async ({
  connections,
  items,
  changedSince,
}) => {
  const state = get()
  const open = state.workspaceTabs.flatMap((tab) => {
    const id = savedIdOf(tab, state)
    return id && items.includes(id) ? [{ id, name: tab.title }] : []
  })
  const mine = new Map([...open, ...changedSince].map(({ id, name }) => [id, `"${name}"`]))
  if (!(await mayLeaveWorkspace('Opening the project', set, get))) return null
  for (const id of connections) if (!(await mayEndTransaction(id, set, get))) return null
  if (mine.size === 0) return {}
  const answer = await ask({
    title: `Keep your ${plural(mine.size, 'version', 'versions')}?`,
    text: `The project holds ${listFirstThree([...mine.values()])} too. Taking the project's replaces what you have saved here.`,
    confirm: 'Keep Mine',
    other: 'Take the Project’s',
  })
  if (!answer) return null
  return { keptItemIds: answer === 'other' ? [] : [...mine.keys()] }
}

export const handleProjectImported = async (result: ProjectImportResult): Promise<void> => {
  const { closeOpenProjectModal, refreshConnections, connectToProfile, openOfflineProjectConnection } = get()
  const profile = result.connections.find(({ id }) => id === result.primaryConnectionId)
  // The user has agreed to leave, and what is open may be older than what was merged.
  if (profile) resetWorkspace({ kind: 'none' }, set, get)
  closeOpenProjectModal()
  await refreshConnections()
  if (profile) {
    const lacksSomething = [
      ...result.connectionsRequiringCredentials,
      ...result.connectionsMissingFiles,
    ].includes(profile.id)
    const isLive = !lacksSomething && (await connectToProfile(profile.id))
    // A server may take long to refuse; the user may have turned to another connection by then.
    if (!isLive && !get().activeConnectionId && !get().connectingId)
      await openOfflineProjectConnection(profile)
  }
  const details = describeCounts(result.summaryCounts)
  showToast(details ? `Imported ${details}` : 'Project imported', 'success')
}
