/*
 * Draws the marks by which groups are recognised: a dot, a ring, a tile with the icon and a chip
 * with the name. The colours come from the swatch of the group's token, so they follow the theme,
 * and a token without a swatch gets the first one.
 */
import { getLibraryColorSwatch } from '@/frontend/library/groupColors'
import { getLibraryGroupIcon } from '@/frontend/library/groupIcons'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import type { LibraryGroup } from '@/shared/library/libraryGroup'

/**
 * Asks for the token alone, so a section that is no stored group can be marked as well.
 */
export const GroupDot = ({ colorToken }: Pick<LibraryGroup, 'colorToken'>) => (
  <span
    className="size-2 shrink-0 rounded-full"
    style={{ background: getLibraryColorSwatch(colorToken).color }}
  />
)

/** The sign of what is in no group. */
export const GroupRing = () => <span className="size-2 shrink-0 rounded-full border-[1.5px] border-muted" />

/**
 * The icon takes the span's text colour and stands on a softened form of the same colour.
 */
export const GroupTile = ({ colorToken, icon }: Pick<LibraryGroup, 'colorToken' | 'icon'>) => {
  const { color, softBackground } = getLibraryColorSwatch(colorToken)
  const Icon = getLibraryGroupIcon(icon)
  return (
    <span
      className="grid size-6 shrink-0 place-items-center rounded-md"
      style={{ color, background: softBackground }}
    >
      <Icon />
    </span>
  )
}

/**
 * The width limit and `min-w-0` make a long name give way instead of pushing its neighbours aside.
 */
export const GroupChip = ({ group, className }: { group: LibraryGroup; className?: string }) => (
  <span
    className={cx(
      'flex h-4.5 min-w-0 max-w-36 items-center gap-1 rounded-full pr-2 pl-1.5 font-medium text-xs',
      className,
    )}
    style={{ background: getLibraryColorSwatch(group.colorToken).softBackground }}
  >
    <GroupDot colorToken={group.colorToken} />
    <Truncate>{group.name}</Truncate>
  </span>
)
