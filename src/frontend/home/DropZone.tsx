import { FileSpreadsheet, Upload } from 'lucide-react'
import { type DragEvent, useState } from 'react'
import { isHere } from '@/frontend/shell/coming'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Card } from '@/frontend/ui/Card'
import { openDroppedFile } from './openDroppedFile'

const texts = isHere('projects')
  ? { title: 'Drop .omproj, .xlsx, .csv, or .accdb', detail: 'Open a project or query local files' }
  : { title: 'Drop .sqlite, .xlsx, .csv, or .accdb', detail: 'Query local files' }

/** The one place of the home view that takes a dropped file. */
export const DropZone = ({ size }: { size: 'normal' | 'small' }) => {
  const [isOver, setIsOver] = useState(false)
  const openConnectModal = useWorkbenchStore((state) => state.openConnectModal)

  const accept = (event: DragEvent) => {
    event.preventDefault()
    event.dataTransfer.dropEffect = 'copy'
    setIsOver(true)
  }
  const leave = (event: DragEvent) => {
    const isInside = event.relatedTarget instanceof Node && event.currentTarget.contains(event.relatedTarget)
    if (!isInside) setIsOver(false)
  }
  const drop = (event: DragEvent) => {
    event.preventDefault()
    setIsOver(false)
    const [file] = event.dataTransfer.files
    if (file) void openDroppedFile(file)
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the card in it is the way in without a pointer
    <div onDragOver={accept} onDragLeave={leave} onDrop={drop}>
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
