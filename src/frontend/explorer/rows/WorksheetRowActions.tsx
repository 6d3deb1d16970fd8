import { Copy, Pencil, Trash2 } from 'lucide-react'
import { deleteExplorerWorksheet } from '@/frontend/explorer/actions/deleteSavedItem'
import { startRename } from '@/frontend/explorer/explorerStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

export const WorksheetRowActions = ({ worksheet }: { worksheet: WorksheetSummary }) => {
  const { id, name } = worksheet
  const { duplicateSavedWorksheet } = useWorkbenchStore.getState()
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
        onClick={() => void duplicateSavedWorksheet(id)}
      />
      <IconButton
        icon={Trash2}
        label={`Delete ${name}`}
        size="small"
        variant="danger"
        onClick={() => void deleteExplorerWorksheet(worksheet)}
      />
    </>
  )
}
