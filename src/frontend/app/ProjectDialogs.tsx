import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { handleProjectImported, handleProjectSaved, mayImportProject } from './projectFlows'

const SaveProjectModal = lazyPart(() => import('@/frontend/projects/SaveProjectModal'), 'SaveProjectModal')
const OpenProjectModal = lazyPart(() => import('@/frontend/projects/OpenProjectModal'), 'OpenProjectModal')

export const ProjectDialogs = () => {
  const isSaving = useWorkbenchStore((state) => state.saveProjectModalOpen)
  const isOpening = useWorkbenchStore((state) => state.openProjectModalOpen)
  const initialFilePath = useWorkbenchStore((state) => state.openProjectInitialFilePath)
  const { closeSaveProjectModal, closeOpenProjectModal } = useWorkbenchStore.getState()
  return (
    <>
      <AwaitParts>
        {isSaving && <SaveProjectModal onSaved={handleProjectSaved} onClose={closeSaveProjectModal} />}
      </AwaitParts>
      <AwaitParts>
        {isOpening && (
          <OpenProjectModal
            initialFilePath={initialFilePath}
            mayImport={mayImportProject}
            onImported={handleProjectImported}
            onClose={closeOpenProjectModal}
          />
        )}
      </AwaitParts>
    </>
  )
}
