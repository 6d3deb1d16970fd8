import { useEffect } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { handleProjectImported, handleProjectSaved, mayImportProject } from './projectFlows'

const SaveProjectModal = lazyPart(() => import('@/frontend/projects/SaveProjectModal'), 'SaveProjectModal')
const OpenProjectModal = lazyPart(() => import('@/frontend/projects/OpenProjectModal'), 'OpenProjectModal')

/** In place of a dialog whose code is on its way: its keys work already. */
const ArrivingDialog = ({ onClose }: { onClose: () => void }) => {
  useEffect(() => {
    const onKeyDown = ({ key }: KeyboardEvent) => key === 'Escape' && onClose()
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [onClose])
  return null
}

export const ProjectDialogs = () => {
  const isSaving = useWorkbenchStore((state) => state.saveProjectModalOpen)
  const isOpening = useWorkbenchStore((state) => state.openProjectModalOpen)
  const initialFilePath = useWorkbenchStore((state) => state.openProjectInitialFilePath)
  const { closeSaveProjectModal, closeOpenProjectModal } = useWorkbenchStore.getState()
  return (
    <>
      <AwaitParts fallback={<ArrivingDialog onClose={closeSaveProjectModal} />}>
        {isSaving && <SaveProjectModal onSaved={handleProjectSaved} onClose={closeSaveProjectModal} />}
      </AwaitParts>
      <AwaitParts fallback={<ArrivingDialog onClose={closeOpenProjectModal} />}>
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
