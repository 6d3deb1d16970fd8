import { getRevealAction } from '@/frontend/common/getRevealAction'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { collectWorkLostWithConnection } from '@/frontend/state/workbench/connections/workLostWithConnection'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { countOf } from '@/shared/counts'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { ProjectSaveResult, ProjectSummaryCounts } from '@/shared/projects/projectExport'
import type { ProjectImportResult } from '@/shared/projects/projectImport'

const counted = (count: number, one: string, several: string) =>
  count > 0 ? [countOf(count, one, several)] : []

/** "2 connections, 1 query": what isn't there isn't named. */
const describeCounts = ({ connections, savedQueries, insights, worksheets }: ProjectSummaryCounts) =>
  [
    ...counted(connections, 'connection', 'connections'),
    ...counted(savedQueries, 'query', 'queries'),
    ...counted(insights, 'insight', 'insights'),
    ...counted(worksheets, 'worksheet', 'worksheets'),
  ].join(', ')

export const handleProjectSaved = (result: ProjectSaveResult): void => {
  if (!result.ok) return
  const { platform } = useWorkbenchStore.getState()
  const { fileName, filePath, summaryCounts } = result
  const details = describeCounts(summaryCounts)
  showToast(
    `Saved "${fileName}"${details && ` (${details})`}`,
    'success',
    getRevealAction(platform, filePath),
  )
}

/** The connection to open first. */
const findPrimaryProfile = ({
  primaryConnectionId,
  importedConnectionIds,
  connections,
}: ProjectImportResult) => {
  const id = primaryConnectionId ?? importedConnectionIds[0]
  const known = [...connections, ...useWorkbenchStore.getState().connections]
  return known.find((profile) => profile.id === id) ?? connections[0]
}

/** Whoever kept unsaved work from the new connection isn't asked about it a second time. */
const holdsOtherWork = () => collectWorkLostWithConnection(useWorkbenchStore.getState()).length > 0

export const handleProjectImported = async (result: ProjectImportResult): Promise<void> => {
  const store = useWorkbenchStore.getState()
  store.closeOpenProjectModal()
  if (!result.ok) return
  await store.refreshConnections()
  const profile = findPrimaryProfile(result)
  if (profile) {
    const { id, type } = profile
    if (result.connectionsRequiringCredentials.includes(id)) {
      await store.openOfflineProjectConnection(profile, 'needs_auth')
    } else if (result.connectionsMissingFiles.includes(id)) {
      await store.openOfflineProjectConnection(profile, 'missing_file')
    } else if (!(await store.connectToProfile(id)) && !holdsOtherWork()) {
      await store.openOfflineProjectConnection(
        profile,
        isFileBasedDataSource(type) ? 'missing_file' : 'needs_auth',
      )
    }
  }
  const details = describeCounts(result.summaryCounts)
  showToast(details ? `Imported ${details}` : 'Project imported', 'success')
}

/** Leads an offline connection to its data file; where that isn't settled, the user edits the connection. */
export const handleLocateOfflineFile = async (): Promise<void> => {
  const { refreshConnections, connectToProfile, openEditConnectionModal, ...state } =
    useWorkbenchStore.getState()
  const profile = findActiveProfile(state)
  if (!profile) return
  const { id, name, type, environment, readOnly, isSample } = profile
  try {
    const filePath = isFileBasedDataSource(type) ? await workbench.project.pickRelinkFile(type) : null
    if (filePath) {
      await workbench.connections.save({
        id,
        name,
        type,
        environment,
        filePath,
        authMode: 'none',
        readOnly,
        isSample,
      })
      await refreshConnections()
      await connectToProfile(id)
      return
    }
  } catch {
    // The dialog is the other way to the same end.
  }
  openEditConnectionModal(profile)
}
