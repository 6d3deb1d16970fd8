/*
 * Offers a dashed card that takes local files in two ways: a dropped file goes to
 * `openDroppedFile`, and a click opens the connect dialog for 'excel'.
 */
import { FileSpreadsheet, Upload } from 'lucide-react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Card } from '@/frontend/ui/Card'
import { useFileDrop } from '@/frontend/ui/useFileDrop'
import { openDroppedFile } from './openDroppedFile'

/** The one place of the home view that takes a dropped file. */
export const DropZone = ({ size }: { size: 'normal' | 'small' }) => {
  // The drop handlers sit on the wrapping div, so the whole card is the target. `isOver` swaps the
  // icon and marks the card as receiving while a file hangs over it. `void` marks the promise as
  // deliberately not awaited.
  const { isOver, dropProps } = useFileDrop((file) => void openDroppedFile(file))
  const openConnectModal = useWorkbenchStore((state) => state.openConnectModal)
  return (
    <div {...dropProps}>
      <Card
        dashed
        icon={isOver ? Upload : FileSpreadsheet}
        title="Drop .omproj, .xlsx, .csv, or .accdb"
        detail="Open a project or query local files"
        size={size}
        onClick={() => openConnectModal('excel')}
        receiving={isOver}
      />
    </div>
  )
}
