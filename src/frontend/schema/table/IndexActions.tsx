/*
 * Shows a button to drop an index, or a locked note for an index that can't be dropped here. The
 * button only reports the press, and the parent asks for confirmation.
 */
import { Lock, Trash2 } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import type { CatalogIndex } from '@/shared/data/schemaCatalog'

/**
 * SQLite gives this prefix to the indexes it creates for constraints and refuses to drop them, so
 * isPrimary alone wouldn't cover those for UNIQUE.
 */
const isProtectedPrimary = ({ isPrimary, name }: CatalogIndex): boolean =>
  isPrimary || name.toLowerCase().startsWith('sqlite_autoindex_')

interface IndexActionsProps {
  index: CatalogIndex
  isConfirmingDrop: boolean
  onDrop: () => void
}

export const IndexActions = ({ index, isConfirmingDrop, onDrop }: IndexActionsProps) =>
  isProtectedPrimary(index) ? (
    <Tooltip text="Primary key and auto-generated constraint indexes cannot be dropped here">
      <span className="inline-flex items-center gap-1.5 px-2 font-sans text-muted">
        <Lock className="size-3" />
        Primary
      </span>
    </Tooltip>
  ) : (
    <Button
      size="small"
      variant={isConfirmingDrop ? 'discard' : 'quietDanger'}
      icon={Trash2}
      aria-expanded={isConfirmingDrop}
      aria-label={`Drop ${index.name}`}
      className="font-sans"
      onClick={onDrop}
    >
      Drop
    </Button>
  )
