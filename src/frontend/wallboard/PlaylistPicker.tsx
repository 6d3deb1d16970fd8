/*
 * Renders the choice of items as two lists, the ticked ones in playing order and the rest below,
 * with arrows that reorder the ticked ones. It holds no selection of its own: a toggle or a move
 * builds a new playlist and hands it to `onChange`, and the rows move once the parent passes that
 * playlist back. After the change the focus is kept with the item concerned.
 */
import { ArrowDown, ArrowUp, ChartColumn, LayoutDashboard } from 'lucide-react'
import { type ReactNode, useRef } from 'react'
import { flushSync } from 'react-dom'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { IconButton } from '@/frontend/ui/IconButton'
import { roving } from '@/frontend/ui/roving'
import { Tag } from '@/frontend/ui/Tag'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { reorderPlaylistItems, type WallboardPlaylistItem } from './playlist'

/**
 * Rows look up their icon and tag by `item.kind`, so a new kind of playlist item needs an entry
 * here.
 */
const KINDS = {
  dashboard: { icon: LayoutDashboard, label: 'Dashboard', tone: 'warm' },
  insight: { icon: ChartColumn, label: 'Insight', tone: 'sky' },
} as const

interface ItemRowProps {
  item: WallboardPlaylistItem
  /** From 1; absent for an item that isn't played. */
  position?: number
  onToggle: () => void
  children?: ReactNode
}

/**
 * `position` decides both the tick and the number: absent means unticked. It has to start from 1,
 * since a 0 would tick the box but print as a bare 0 without its styling.
 */
const ItemRow = ({ item, position, onToggle, children }: ItemRowProps) => {
  const { icon: Icon, label, tone } = KINDS[item.kind]
  return (
    <li className="flex items-center">
      <Checkbox
        row
        data-roving
        data-item={item.id}
        aria-label={item.name}
        checked={position !== undefined}
        onChange={onToggle}
        className="min-w-0 flex-1"
      >
        <span className="flex items-center gap-2">
          {position && <span className="font-semibold text-accent text-sm tabular-nums">{position}</span>}
          <Icon className="text-muted" />
          <TruncateMiddle className="flex-1">{item.name}</TruncateMiddle>
          <Tag tone={tone}>{label}</Tag>
        </span>
      </Checkbox>
      {children}
    </li>
  )
}

const Box = ({ title, note, children }: { title: string; note?: string | false; children: ReactNode }) => (
  <section aria-label={title} className="min-w-0 overflow-hidden rounded-lg border border-line">
    <h4 className="flex justify-between border-line border-b bg-subtle px-3 py-1 font-semibold text-secondary text-xs">
      {title}
      {note && <span className="font-normal text-muted">{note}</span>}
    </h4>
    <ul className="max-h-36 overflow-y-auto p-1" {...roving('vertical')}>
      {children}
    </ul>
  </section>
)

interface PlaylistPickerProps {
  offered: WallboardPlaylistItem[]
  playlist: WallboardPlaylistItem[]
  onChange: (playlist: WallboardPlaylistItem[]) => void
}

export const PlaylistPicker = ({ offered, playlist, onChange }: PlaylistPickerProps) => {
  // Compares by reference, so `playlist` must hold the very objects of `offered`. An equal copy
  // would appear in both lists.
  const available = offered.filter((item) => !playlist.includes(item))
  const hasSeveral = playlist.length > 1
  const lists = useRef<HTMLDivElement>(null)
  /** The focus goes with the item: its row changes lists, or its button may now be disabled. */
  const change = (items: WallboardPlaylistItem[], { id }: WallboardPlaylistItem) => {
    // Renders the new lists before going on, so that the queries below see the row in its new
    // place.
    flushSync(() => onChange(items))
    // The focus stays on an arrow that can be pressed again. An item moved up to first place has
    // its up arrow disabled, so the focus goes to its checkbox instead.
    if (lists.current?.querySelector(':focus:enabled')) return
    // Escaping keeps an id with quotes or other special characters from breaking the selector.
    lists.current
      ?.querySelector<HTMLElement>(`[data-item="${CSS.escape(id)}"]`)
      ?.focus({ preventScroll: true })
  }
  const moveButton = (item: WallboardPlaylistItem, index: number, way: 'up' | 'down') => {
    // For the second of three items, up aims at 0 and down at 2. At the ends the target is -1 or
    // the playlist's length, where no item is found, and that disables the button.
    const target = index + (way === 'up' ? -1 : 1)
    return (
      <IconButton
        size="small"
        icon={way === 'up' ? ArrowUp : ArrowDown}
        label={`Move ${item.name} ${way}`}
        disabled={!playlist[target]}
        onClick={() => change(reorderPlaylistItems(playlist, index, target), item)}
      />
    )
  }
  return (
    <div ref={lists} className="grid gap-2">
      {playlist.length > 0 && (
        <Box title="Active Playback Order" note={hasSeveral && 'Use ↑ / ↓ to reorder'}>
          {playlist.map((item, index) => (
            <ItemRow
              key={item.id}
              item={item}
              position={index + 1}
              onToggle={() => change(playlist.toSpliced(index, 1), item)}
            >
              {hasSeveral && moveButton(item, index, 'up')}
              {hasSeveral && moveButton(item, index, 'down')}
            </ItemRow>
          ))}
        </Box>
      )}
      {available.length > 0 && (
        <Box title="Available Saved Dashboards & Vuzuveru">
          {available.map((item) => (
            <ItemRow key={item.id} item={item} onToggle={() => change([...playlist, item], item)} />
          ))}
        </Box>
      )}
    </div>
  )
}
