import { Suspense } from 'react'
import { lazyPart } from '@/frontend/common/lazyPart'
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
      <Suspense>
        {isSaving && <SaveProjectModal onSaved={handleProjectSaved} onClose={closeSaveProjectModal} />}
      </Suspense>
      <Suspense>
        {isOpening && (
          <OpenProjectModal
            initialFilePath={initialFilePath}
            mayImport={mayImportProject}
            onImported={handleProjectImported}
            onClose={closeOpenProjectModal}
          />
        )}
      </Suspense>
    </>
  )
}
