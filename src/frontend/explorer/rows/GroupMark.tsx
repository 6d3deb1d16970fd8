import { getLibraryColorSwatch } from '@/frontend/library/groupColors'
import { Truncate } from '@/frontend/ui/Truncate'
import type { LibraryGroup } from '@/shared/library/libraryGroup'

interface GroupMarkProps {
  group: LibraryGroup
  /** The filter found the item by its group. */
  isNamed: boolean
}

/** The user's own group that an item lies in. */
export const GroupMark = ({ group: { name, colorToken }, isNamed }: GroupMarkProps) => (
  <span title={`In the group "${name}"`} className="flex items-center gap-1">
    <span
      className="size-1.75 shrink-0 rounded-full"
      style={{ background: getLibraryColorSwatch(colorToken).color }}
    />
    {isNamed && <Truncate className="max-w-20">{name}</Truncate>}
  </span>
)
