/*
 * Leads the user through saving and importing a project: questions before, workspace changes and
 * toasts after. For an import, askBeforeImport gets the consent to leave, askWhoseVersion settles
 * which saved items survive a merge, and handleProjectImported then clears the workspace and opens
 * the primary connection. The last relies on consent already given and doesn't ask again, so the
 * order matters.
 */
import { getRevealAction } from '@/frontend/common/getRevealAction'
import { listCounts, listFirstThree } from '@/frontend/projects/projectTexts'
import { showToast } from '@/frontend/shell/toasts'
import { mayLeaveWorkspace } from '@/frontend/state/workbench/connections/connectionChange'
import { resetWorkspace } from '@/frontend/state/workbench/connections/resetWorkspace'
import { mayEndTransaction } from '@/frontend/state/workbench/connections/userSessions'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { ask } from '@/frontend/ui/overlay/confirm'
import { plural } from '@/shared/counts'
import type { ProjectSummaryCounts, SavedProject } from '@/shared/projects/projectExport'
import type { ProjectImportResult, SavedItem } from '@/shared/projects/projectImport'

/**
 * The store is used outside of React here. Both functions are also handed to the workspace
 * helpers, which read and write through them.
 */
const { getState: get, setState: set } = useWorkbenchStore

/** "2 connections, 1 query": what isn't there isn't named. */
const describeCounts = (counts: ProjectSummaryCounts) =>
  listCounts(counts)
    .flatMap(({ count, text }) => (count > 0 ? [text] : []))
    .join(', ')

export const handleProjectSaved = ({ fileName, filePath, summaryCounts }: SavedProject): void => {
  // Empty when there is nothing to name, in which case the template below adds no brackets.
  const details = describeCounts(summaryCounts)
  showToast(
    `Saved "${fileName}"${details && ` (${details})`}`,
    'success',
    getRevealAction(get().platform, filePath),
  )
}

/** After the import, the work that is asked about would be older than what a merge has brought. */
export const askBeforeImport = async (connectionIds: string[]): Promise<boolean> => {
  if (!(await mayLeaveWorkspace('Opening the project', set, get))) return false
  // Asked one after the other, so the user never faces two questions at once, and the first
  // refusal ends the round. An empty list passes.
  for (const id of connectionIds) if (!(await mayEndTransaction(id, set, get))) return false
  return true
}

/**
 * Resolves to the ids of the items to keep. For "q" and "i", "Keep Mine" gives both ids and the
 * other button gives an empty list.
 */
export const askWhoseVersion = async (newerHere: SavedItem[]): Promise<string[] | null> => {
  const names = listFirstThree(newerHere.map(({ name }) => `"${name}"`))
  const answer = await ask({
    title: `Keep your ${plural(newerHere.length, 'version', 'versions')}?`,
    text: `The project holds ${names} too. Taking the project's replaces what you have saved here.`,
    confirm: 'Keep Mine',
    other: 'Take the Project’s',
  })
  // Null means cancelled and must be told apart from the empty list, which means going on with
  // nothing kept.
  if (!answer) return null
  return answer === 'other' ? [] : newerHere.map(({ id }) => id)
}

export const handleProjectImported = async (result: ProjectImportResult): Promise<void> => {
  // Only actions are taken out here. State such as activeConnectionId is read afresh through get()
  // after the awaits, since it may have changed meanwhile.
  const { closeOpenProjectModal, refreshConnections, connectToProfile, openOfflineProjectConnection } = get()
  // Undefined when the primary id isn't among the connections: the workspace then stays as it is
  // and nothing is opened.
  const profile = result.connections.find(({ id }) => id === result.primaryConnectionId)
  // The user has agreed to leave, and what is open may be older than what was merged.
  if (profile) resetWorkspace({ kind: 'none' }, set, get)
  closeOpenProjectModal()
  // Comes before connecting, because connectToProfile is given just an id and not the imported
  // profile.
  await refreshConnections()
  if (profile) {
    const lacksSomething = [
      ...result.connectionsRequiringCredentials,
      ...result.connectionsMissingFiles,
    ].includes(profile.id)
    // A profile that lacks credentials or its file isn't tried at all and goes straight to the
    // offline branch.
    const isLive = !lacksSomething && (await connectToProfile(profile.id))
    // A server may take long to refuse; the user may have turned to another connection by then.
    if (!isLive && !get().activeConnectionId && !get().connectingId)
      await openOfflineProjectConnection(profile)
  }
  // Reached whether or not the connection came up, as the toast is about the import alone.
  const details = describeCounts(result.summaryCounts)
  showToast(details ? `Imported ${details}` : 'Project imported', 'success')
}
