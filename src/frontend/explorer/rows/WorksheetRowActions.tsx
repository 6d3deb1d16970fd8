/*
 * Renders the rename, duplicate and delete buttons for a worksheet's row. Rename goes through the
 * explorer store, and the other two call actions of the workbench store, with delete first asking
 * mayDelete.
 */
import { Copy, Pencil, Trash2 } from 'lucide-react'
import { startRename } from '@/frontend/explorer/explorerStore'
import { mayDelete } from '@/frontend/state/items/mayDelete'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

export const WorksheetRowActions = ({ worksheet }: { worksheet: WorksheetSummary }) => {
  const { id, name, isDraft } = worksheet
  // These are read without subscribing, so changes in the workbench store don't redraw the
  // buttons.
  const { duplicateSavedWorksheet, deleteSavedWorksheet } = useWorkbenchStore.getState()
  const handleDelete = async () => {
    // The deletion waits for the answer, and a falsy one ends it. isDraft goes along with the id,
    // so the store action is told which sort of worksheet to delete.
    if (await mayDelete({ kind: 'worksheet', worksheet })) await deleteSavedWorksheet(id, isDraft)
  }
  return (
    <>
      <IconButton
        icon={Pencil}
        label={`Rename ${name}`}
        size="small"
        onClick={() => startRename('worksheet', worksheet)}
      />
      <IconButton
        icon={Copy}
        label={`Duplicate ${name}`}
        size="small"
        data-once
        onClick={() => void duplicateSavedWorksheet(id)}
      />
      <IconButton
        icon={Trash2}
        label={`Delete ${name}`}
        size="small"
        variant="danger"
        onClick={() => void handleDelete()}
      />
    </>
  )
}
