/*
 * Fills a card grid with one card for each listed database engine and a last one for local files.
 * An engine's card opens the connect dialog with its `type` already chosen. The file card opens
 * the same dialog for 'excel', or takes a dropped file straight to `openDroppedFile`.
 */
import { FileSpreadsheet, Plus, Upload } from 'lucide-react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Card } from '@/frontend/ui/Card'
import { Truncate } from '@/frontend/ui/Truncate'
import { useFileDrop } from '@/frontend/ui/useFileDrop'
import { CardGrid } from './CardGrid'
import { openDroppedFile } from './openDroppedFile'

/** The one place of the home view that takes a dropped file. */
const DropZone = ({ size }: { size: 'normal' | 'small' }) => {
  // `isOver` drives the look of the card during a drag. The promise is not awaited, as the drop
  // handler has no use for its result.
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

/**
 * `as const` keeps each `type` a literal instead of a plain string, so the compiler can check it
 * against what the icon lookup and the dialog accept. It also serves as the React key and must
 * therefore be unique. The order here is the order on screen.
 */
const QUICK_CONNECT_CARDS = [
  {
    type: 'sqlserver',
    title: 'SQL Server / Azure SQL',
    subtitle: 'T-SQL · Entra ID & SQL Auth',
  },
  { type: 'postgres', title: 'PostgreSQL', subtitle: 'Standard & SSH Tunnel' },
  { type: 'mysql', title: 'MySQL / MariaDB', subtitle: 'Native & SSL' },
  { type: 'oracle', title: 'Oracle Database', subtitle: 'Thin Driver · Service Name' },
  { type: 'sqlite', title: 'SQLite', subtitle: 'Open local .db / .sqlite' },
] as const

/** A way in for every kind of source. */
export const QuickConnectGrid = ({ compact }: { compact: boolean }) => {
  const openConnectModal = useWorkbenchStore((state) => state.openConnectModal)
  // One size for engine cards and drop zone, so that the grid stays even.
  const size = compact ? 'small' : 'normal'
  return (
    <CardGrid>
      {QUICK_CONNECT_CARDS.map(({ type, title, subtitle }) => (
        <Card
          key={type}
          icon={getEngineIcon(type)}
          title={title}
          detail={<Truncate>{subtitle}</Truncate>}
          size={size}
          actions={<AddSign />}
          onClick={() => openConnectModal(type)}
        />
      ))}
      <DropZone size={size} />
    </CardGrid>
  )
}

/** Only a sign: the card around it takes the press. */
const AddSign = () => (
  <span className="pointer-events-none grid size-7 place-items-center text-muted">
    <Plus />
  </span>
)
