import { FileSpreadsheet, Upload } from 'lucide-react'
import { isHere } from '@/frontend/shell/coming'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Card } from '@/frontend/ui/Card'
import { useFileDrop } from '@/frontend/ui/useFileDrop'
import { openDroppedFile } from './openDroppedFile'

const texts = isHere('projects')
  ? { title: 'Drop .omproj, .xlsx, .csv, or .accdb', detail: 'Open a project or query local files' }
  : { title: 'Drop .sqlite, .xlsx, .csv, or .accdb', detail: 'Query local files' }

/** The one place of the home view that takes a dropped file. */
export const DropZone = ({ size }: { size: 'normal' | 'small' }) => {
  const { isOver, dropProps } = useFileDrop((file) => void openDroppedFile(file))
  const openConnectModal = useWorkbenchStore((state) => state.openConnectModal)
  return (
    <div {...dropProps}>
      <Card
        dashed
        icon={isOver ? Upload : FileSpreadsheet}
        title={texts.title}
        detail={texts.detail}
        size={size}
        onClick={() => openConnectModal('excel')}
        receiving={isOver}
      />
    </div>
  )
}
