import { FolderKanban, Save } from 'lucide-react'
import { ComingView } from '@/frontend/common/ComingView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { Icon } from '@/frontend/ui/icon'
import { Dialog } from '@/frontend/ui/overlay/Dialog'

interface ComingDialogProps {
  icon: Icon
  title: string
  onClose: () => void
}

/** Stands for a dialog that this version doesn't have. */
const ComingDialog = ({ icon, title, onClose }: ComingDialogProps) => (
  <Dialog size="sm" title={title} onClose={onClose}>
    <ComingView icon={icon} title="Not here yet" />
  </Dialog>
)

/** The dialogs that the next versions bring. Whoever asks for one gets an answer. */
export const ComingDialogs = () => {
  const openProject = useWorkbenchStore((state) => state.openProjectModalOpen)
  const saveProject = useWorkbenchStore((state) => state.saveProjectModalOpen)
  const { closeOpenProjectModal, closeSaveProjectModal } = useWorkbenchStore.getState()
  return (
    <>
      {openProject && (
        <ComingDialog icon={FolderKanban} title="Open Project" onClose={closeOpenProjectModal} />
      )}
      {saveProject && <ComingDialog icon={Save} title="Save Project As" onClose={closeSaveProjectModal} />}
    </>
  )
}
