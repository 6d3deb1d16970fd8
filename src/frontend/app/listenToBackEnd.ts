import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** The menu's commands and the system's requests to open a project. */
export const listenToBackEnd = (): void => {
  const { openConnectModal, openOpenProjectModal, openSaveProjectModal } = useWorkbenchStore.getState()
  const openProjectFile = (path: string | null) => {
    if (path) openOpenProjectModal(path)
  }
  workbench.project.onMenuNewConnection(() => openConnectModal())
  workbench.project.onMenuOpenProject(() => openOpenProjectModal())
  workbench.project.onMenuSaveProjectAs(openSaveProjectModal)
  workbench.project.onOpenProjectFile(openProjectFile)
  // One that was named before this page could listen.
  workbench.project.consumePendingOpenFile().then(openProjectFile, () => {})
}
