/*
 * Draws the head of a tile in edit mode, which is drag handle, title and toolbar in one. A press
 * on the bar starts a move through arranging, unless it lands on a control; the grip does the same
 * by arrow keys. Size changes also go through arranging, while renaming and removing write to the
 * insights store directly. TileTitle keeps for itself whether it shows the title or the field to
 * rename it.
 */
import { FoldVertical, GripVertical, Pencil, UnfoldVertical, X } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { onArrowKey, type TileArranging } from '@/frontend/insights/dashboards/useTileArrangement'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { RenameField } from '@/frontend/ui/RenameField'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { editTileInStudio } from './editTileInStudio'
import { TileLoadMark } from './TileLoadMark'
import { TileScope } from './TileScope'
import { TileSizeMenu } from './TileSizeMenu'

/**
 * Swaps a button for a text field and back. Only the renaming flag is local; the title itself
 * comes from the tile, so a new name shows once the store has it.
 */
const TileTitle = ({ tile: { id, title } }: { tile: DashboardTile }) => {
  const updateTile = useInsightsStore((state) => state.updateTile)
  const [isRenaming, setIsRenaming] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  const end = (byKey: boolean) => {
    // The button isn't in the page while the field is shown, so its ref is null. Rendering at once
    // brings it back before the next line needs it; with a normal update the focus call would do
    // nothing.
    flushSync(() => setIsRenaming(false))
    // Whoever ended by key goes on from the title. Otherwise the focus is left alone, as it may
    // already be on something else that was clicked.
    if (byKey) button.current?.focus()
  }
  const renameByKey = (event: KeyboardEvent) => {
    // The space bar isn't among them, and neither is a single click: the title is also a place to
    // drag by.
    if (event.key !== 'Enter' && event.key !== 'F2') return
    // Otherwise the browser would follow Enter with a click of its own on the button.
    event.preventDefault()
    setIsRenaming(true)
  }
  return isRenaming ? (
    <RenameField
      aria-label="Tile title"
      name={title}
      onRename={(title) => updateTile(id, { title })}
      onEnd={end}
      className="-ml-1.25 h-6 min-w-0 flex-1 font-semibold text-sm"
    />
  ) : (
    <Tooltip text="Drag to move · Double-click to rename tile">
      <button
        ref={button}
        type="button"
        onDoubleClick={() => setIsRenaming(true)}
        onKeyDown={renameByKey}
        className="h-6 min-w-0 flex-auto cursor-grab rounded-sm px-0.5 text-left font-semibold text-sm"
      >
        <TruncateMiddle>{title}</TruncateMiddle>
      </button>
    </Tooltip>
  )
}

interface TileEditBarProps {
  tile: DashboardTile
  /** The size as shown, also during a resize. */
  colSpan: number
  /**
   * Decides what the height button offers: from tall it goes to rowSpan 1, otherwise to 2. Either
   * way heightPx is cleared, so that a height set by dragging doesn't outlast the choice.
   */
  isTall: boolean
  arranging: TileArranging
}

/** The head of a tile while the dashboard is edited: its handle, and what can be done to it. */
export const TileEditBar = ({ tile, colSpan, isTall, arranging }: TileEditBarProps) => {
  const removeTile = useInsightsStore((state) => state.removeTile)
  return (
    <header
      onPointerDown={(event) => {
        // The rename field is an input, and the buttons on the right share a fieldset, so a press
        // on the pencil, even on its icon, finds the fieldset and starts no drag. The grip and the
        // title are buttons too, but lie outside it and so still move the tile. A new control
        // belongs inside the fieldset.
        const isControl = event.target instanceof Element && event.target.closest('input, fieldset')
        if (!isControl) arranging.handleStartTileMoveDrag(tile.id, event)
      }}
      className="group/bar @container flex h-8 shrink-0 cursor-grab touch-none items-center gap-0.5 border-line border-b bg-track/50 px-1"
    >
      <Tooltip text="Drag tile anywhere on the dashboard grid">
        <button
          type="button"
          aria-label={`Move ${tile.title}`}
          aria-keyshortcuts="ArrowLeft ArrowRight ArrowUp ArrowDown"
          onKeyDown={onArrowKey((direction) => arranging.step(tile.id, direction))}
          className="grid h-6 w-4.5 shrink-0 cursor-grab place-items-center rounded-sm text-muted"
        >
          <GripVertical />
        </button>
      </Tooltip>
      <TileTitle tile={tile} />
      <TileScope tile={tile} />
      <TileLoadMark tile={tile} />
      {/* A narrow tile shows its controls only on hover or focus, which leaves room for the title. */}
      <fieldset className="flex shrink-0 items-center @max-[300px]:not-group-focus-within/bar:not-group-hover/bar:hidden">
        <TileSizeMenu tile={tile} colSpan={colSpan} arranging={arranging} />
        <IconButton
          size="small"
          icon={isTall ? FoldVertical : UnfoldVertical}
          label={isTall ? 'Standard tile height' : 'Tall tile height'}
          className="@max-[200px]:hidden"
          onClick={() => arranging.resize(tile.id, { rowSpan: isTall ? 1 : 2, heightPx: undefined })}
        />
        <IconButton
          size="small"
          icon={Pencil}
          label="Open tile in Vuzuveru to edit shelves & style"
          onClick={() => editTileInStudio(tile)}
        />
        <IconButton
          size="small"
          icon={X}
          label="Remove tile from dashboard"
          onClick={() => removeTile(tile.id)}
        />
      </fieldset>
    </header>
  )
}
