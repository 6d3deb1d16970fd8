/*
 * Shows a single tile in a modal, for the visual types that have an entry in FRAMES. That table is
 * the one source for both questions: isExpandable tells a card whether to offer expanding, and
 * ExpandedTile takes its icon, name and size from the same entry. The visual is drawn without
 * compactTile here, and its area scrolls if it is taller than the modal.
 */
import { CalendarDays, GitFork, Pencil, Target, X } from 'lucide-react'
import { useId } from 'react'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import type { Icon } from '@/frontend/ui/icon'
import { ModalSurface } from '@/frontend/ui/overlay/ModalSurface'
import { Truncate } from '@/frontend/ui/Truncate'
import { tinted } from '@/frontend/ui/tinted'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { editTileInStudio } from './editTileInStudio'
import { TileLoadMark } from './TileLoadMark'
import { TileScope } from './TileScope'
import { TileVisual } from './TileVisual'

/**
 * Adding a visual type here is enough to make its tiles expandable. The calendar has only a
 * maximum height, so its modal can shrink to the content, while the other two take a fixed share
 * of the window.
 */
const FRAMES: Partial<Record<InsightVisualType, { icon: Icon; name: string; size: string }>> = {
  decomp: {
    icon: tinted(GitFork, '-rotate-90 text-warm'),
    name: 'decomposition tree',
    size: 'h-[84%] w-[90%] max-w-320',
  },
  calendar: {
    icon: tinted(CalendarDays, 'text-mint-fg'),
    name: 'activity calendar',
    size: 'max-h-[82%] w-[90%] max-w-290',
  },
  scorecard: { icon: tinted(Target, 'text-accent'), name: 'scorecard', size: 'h-[84%] w-[92%] max-w-320' },
}

/**
 * Looks at the type alone: a tile still without rows is expandable as well.
 */
export const isExpandable = ({ visualType }: DashboardTile): boolean => visualType in FRAMES

/** A visual that is cramped in its tile, with all its controls. Its selections still filter the dashboard. */
export const ExpandedTile = ({ tile, onClose }: { tile: DashboardTile; onClose: () => void }) => {
  const id = useId()
  const frame = FRAMES[tile.visualType]
  // The type can change while the modal is mounted, and a type without a frame has no size or icon
  // to draw with.
  if (!frame) return null
  return (
    <ModalSurface
      id={id}
      onClose={onClose}
      className={cx('m-auto rounded-2xl starting:open:scale-98', frame.size)}
    >
      <header className="flex h-12 shrink-0 items-center gap-2 border-line border-b pr-2.5 pl-4">
        <frame.icon className="size-4" />
        <h2 id={`${id}-title`} className="min-w-0 font-semibold text-lg tracking-tight">
          <span className="sr-only">Explore </span>
          <Truncate>{tile.title}</Truncate>
        </h2>
        <TileScope tile={tile} />
        <TileLoadMark tile={tile} />
        <Button
          icon={Pencil}
          className="ml-auto"
          onClick={() => {
            // Closing comes first, so that the modal's owner is told before the studio is asked to
            // open.
            onClose()
            editTileInStudio(tile)
          }}
        >
          Open in Studio
        </Button>
        <IconButton icon={X} label={`Close expanded ${frame.name}`} onClick={onClose} />
      </header>
      <div className="min-h-0 flex-auto overflow-y-auto">
        <TileVisual tile={tile} transparentBackground />
      </div>
    </ModalSurface>
  )
}
