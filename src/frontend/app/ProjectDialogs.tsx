/*
 * Mounts the dialogs for saving and opening a project while their store flags are set, and hands
 * them the project flows to call for questions and results. Each has its own AwaitParts, so one
 * that loads doesn't hold back the other. A window listener covers Escape in the meantime.
 */
import { useEffect } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { awaitMenuCommand } from '@/frontend/shell/menu/appMenuStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { isModalOpen } from '@/frontend/ui/overlay/layers'
import { askBeforeImport, askWhoseVersion, handleProjectImported, handleProjectSaved } from './projectFlows'

const SaveProjectModal = lazyPart(() => import('@/frontend/projects/SaveProjectModal'), 'SaveProjectModal')
const OpenProjectModal = lazyPart(() => import('@/frontend/projects/OpenProjectModal'), 'OpenProjectModal')

/** Escape cancels a dialog whose code is still loading. An open dialog handles the key itself. */
const useEarlyEscape = () =>
  useEffect(() => {
    const { closeSaveProjectModal, closeOpenProjectModal } = useWorkbenchStore.getState()
    const onKeyDown = async ({ key }: KeyboardEvent) => {
      // Once a modal is open this returns, so that the dialog can treat the key its own way, and
      // the flags aren't cleared behind its back.
      if (key !== 'Escape' || isModalOpen()) return
      // Both flags are cleared after this wait, not at the key press. Clearing one that isn't set
      // is the normal case, since one press closes both.
      await awaitMenuCommand()
      closeSaveProjectModal()
      closeOpenProjectModal()
    }
    window.addEventListener('keydown', onKeyDown, { capture: true })
    // The capture flag must match the one used for adding; otherwise the listener isn't found and
    // stays on the window.
    return () => window.removeEventListener('keydown', onKeyDown, { capture: true })
  }, [])

export const ProjectDialogs = () => {
  const isSaving = useWorkbenchStore((state) => state.saveProjectModalOpen)
  const isOpening = useWorkbenchStore((state) => state.openProjectModalOpen)
  const initialFilePath = useWorkbenchStore((state) => state.openProjectInitialFilePath)
  const { closeSaveProjectModal, closeOpenProjectModal } = useWorkbenchStore.getState()
  useEarlyEscape()
  return (
    <>
      <AwaitParts>
        {isSaving && <SaveProjectModal onSaved={handleProjectSaved} onClose={closeSaveProjectModal} />}
      </AwaitParts>
      <AwaitParts>
        {isOpening && (
          <OpenProjectModal
            initialFilePath={initialFilePath}
            askBeforeImport={askBeforeImport}
            askWhoseVersion={askWhoseVersion}
            onImported={handleProjectImported}
            onClose={closeOpenProjectModal}
          />
        )}
      </AwaitParts>
    </>
  )
}
