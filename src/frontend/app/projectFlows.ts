import { getRevealAction } from '@/frontend/common/getRevealAction'
import { listCounts } from '@/frontend/projects/projectTexts'
import { showToast } from '@/frontend/shell/toasts'
import { mayLeaveWorkspace } from '@/frontend/state/workbench/connections/connectionChange'
import { mayEndTransaction } from '@/frontend/state/workbench/connections/openTransactions'
import { resetWorkspace } from '@/frontend/state/workbench/connections/resetWorkspace'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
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

/** Before the import: afterwards, saving an open tab would write over what a merge has brought. */
export const mayImportProject = async (changedConnectionIds: string[]): Promise<boolean> => {
  if (!(await mayLeaveWorkspace('Opening the project', set, get))) return false
  for (const id of changedConnectionIds) if (!(await mayEndTransaction(id, set, get))) return false
  return true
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
