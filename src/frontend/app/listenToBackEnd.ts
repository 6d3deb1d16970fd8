import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { toast } from '@/frontend/ui/overlay/toast'
import { fileNameOf } from '@/shared/fileNameOf'

/** Once for each file, however often it is read. */
const tellOfUnreadableFiles = (): void => {
  const told = new Set<string>()
  workbench.app.onFileUnreadable((path) => {
    if (told.has(path)) return
    told.add(path)
    toast.error(`${fileNameOf(path)} can't be read, so what it holds isn't shown.`, {
      detail: `Repair or restore ${path}. It is never written over: a new file would be begun beside it.`,
    })
  })
}

/** The menu's commands, the system's requests to open a project, and news of damaged files. */
export const listenToBackEnd = (): void => {
  const { openConnectModal, openOpenProjectModal, openSaveProjectModal } = useWorkbenchStore.getState()
  const openProjectFile = (path: string | null) => {
    if (path) openOpenProjectModal(path)
  }
  workbench.project.onMenuNewConnection(() => openConnectModal())
  workbench.project.onMenuOpenProject(() => openOpenProjectModal())
  workbench.project.onMenuSaveProjectAs(openSaveProjectModal)
  workbench.project.onOpenProjectFile(openProjectFile)
  tellOfUnreadableFiles()
  // A file that was to be opened before this page could listen.
  workbench.project.consumePendingOpenFile().then(openProjectFile, () => {})
}
