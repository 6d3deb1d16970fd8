import { inferFileType } from '@/frontend/connections/engineOptions'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** Connects to a data file at once; where that can't be, the user goes on in the dialog of its kind. */
export const openDroppedFile = async (file: File): Promise<void> => {
  const store = useWorkbenchStore.getState()
  const path = await workbench.project.getPathForFile(file)
  if (/\.omproj$/i.test(file.name)) return store.openOpenProjectModal(path || undefined)

  const type = inferFileType(file.name)
  if (!type) {
    return showToast('Supported files: .omproj, .xlsx, .csv, .accdb, .mdb, .sqlite, .db', 'error')
  }
  const saved = path
    ? await workbench.connections
        .save({
          name: file.name,
          type,
          environment: 'local',
          filePath: path,
          readOnly: type === 'access',
        })
        .catch(() => null)
    : null
  if (!saved) return store.openConnectModal(type)
  // The new connection's card then shows the progress, and stays if connecting fails.
  await store.refreshConnections()
  await store.connectToProfile(saved.id)
}
