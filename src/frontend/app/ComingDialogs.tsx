import { FolderKanban, Save, Sparkles } from 'lucide-react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { ComingDialog } from './ComingDialog'

/** The dialogs that the next versions bring. Whoever asks for one gets an answer. */
export const ComingDialogs = () => {
  const openProject = useWorkbenchStore((state) => state.openProjectModalOpen)
  const saveProject = useWorkbenchStore((state) => state.saveProjectModalOpen)
  const samples = useWorkbenchStore((state) => state.sampleLibraryOpen)
  const { closeOpenProjectModal, closeSaveProjectModal, closeSampleLibrary } = useWorkbenchStore.getState()
  return (
    <>
      {openProject && (
        <ComingDialog icon={FolderKanban} title="Open Project" onClose={closeOpenProjectModal} />
      )}
      {saveProject && <ComingDialog icon={Save} title="Save Project As" onClose={closeSaveProjectModal} />}
      {samples && <ComingDialog icon={Sparkles} title="Sample Library" onClose={closeSampleLibrary} />}
    </>
  )
}
