import { FileWarning, FolderSearch, KeyRound } from 'lucide-react'
import { workbench } from '@/frontend/shell/workbench'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { isWorkspaceOpen } from '@/frontend/state/workbench/shownView'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'

export type OfflineReason = 'needs_auth' | 'missing_file'

/** Why the open connection shows its saved work only; null for a live one, and on the home view. */
export const selectOfflineReason = (state: WorkbenchState): OfflineReason | null => {
  const { catalog, connectionMode } = state
  if (catalog || !isWorkspaceOpen(state) || !findActiveProfile(state)) return null
  return connectionMode === 'needs_auth' || connectionMode === 'missing_file' ? connectionMode : null
}

/** Leads an offline connection to its data file; where that isn't settled, the user edits the connection. */
const handleLocateOfflineFile = async (profile: ConnectionProfile): Promise<void> => {
  const { refreshConnections, connectToProfile, openEditConnectionModal } = useWorkbenchStore.getState()
  const { id, type } = profile
  try {
    const filePath = isFileBasedDataSource(type) ? await workbench.project.pickRelinkFile(type) : null
    if (filePath) {
      await workbench.connections.save({ ...profile, filePath, authMode: 'none' })
      await refreshConnections()
      await connectToProfile(id)
      return
    }
  } catch {
    // If this fails, the dialog below can still set the file.
  }
  openEditConnectionModal(profile)
}

/** The sign of each reason, and the one action that ends it. */
export const OFFLINE_REMEDIES = {
  needs_auth: {
    sign: KeyRound,
    icon: KeyRound,
    label: 'Sign In to Connect',
    run: (profile: ConnectionProfile) => useWorkbenchStore.getState().openSignInConnectionModal(profile),
  },
  missing_file: {
    sign: FileWarning,
    icon: FolderSearch,
    label: 'Locate File…',
    run: (profile: ConnectionProfile) => void handleLocateOfflineFile(profile),
  },
}
