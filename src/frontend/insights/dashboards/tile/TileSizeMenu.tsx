/*
 * Builds the menu that sets a tile's width and height and moves it by one step, and the button
 * that opens it. The entries are derived anew from the tile's layout at each render, and a choice
 * goes straight to the arranging functions passed in, so nothing is held here.
 */
import { ArrowDown, ArrowLeft, ArrowRight, ArrowUp, Move, RotateCcw } from 'lucide-react'
import type { TileArranging } from '@/frontend/insights/dashboards/useTileArrangement'
import { Button } from '@/frontend/ui/Button'
import { Menu } from '@/frontend/ui/overlay/Menu'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import {
  DASHBOARD_GRID_COLS,
  formatTileColSpan,
  isKpiTile,
  TILE_WIDTH_PRESETS,
} from '@/shared/insights/dashboard/tileSize'
import type { DashboardTile } from '@/shared/insights/dashboardTile'

/**
 * Each icon is a small bar filled by the preset's share of the grid: a preset of half the columns
 * fills it to 50%.
 */
const WIDTHS = TILE_WIDTH_PRESETS.map((preset) => ({
  ...preset,
  icon: () => (
    <span className="flex h-2.5 w-4 overflow-hidden rounded-[2px] bg-pick">
      <span className="bg-accent" style={{ width: `${(preset.colSpan / DASHBOARD_GRID_COLS) * 100}%` }} />
    </span>
  ),
}))

const HEIGHTS = [
  { rowSpan: 1, label: 'Compact' },
  { rowSpan: 2, label: 'Tall' },
] as const

const MOVES = [
  { direction: 'left', label: 'Left', icon: ArrowLeft },
  { direction: 'right', label: 'Right', icon: ArrowRight },
  { direction: 'up', label: 'Up', icon: ArrowUp },
  { direction: 'down', label: 'Down', icon: ArrowDown },
] as const

/**
 * Presets marked kpiOnly are listed for KPI tiles alone. The Reset entry is `false` unless the
 * tile has a height in pixels, so the list may hold an entry that isn't an object.
 */
const listEntries = (tile: DashboardTile, { resize, step }: TileArranging): MenuEntries => {
  const { id, layout } = tile
  return [
    { kind: 'heading', label: 'Tile Width' },
    ...WIDTHS.filter(({ kpiOnly }) => !kpiOnly || isKpiTile(tile)).map(
      ({ colSpan, label, shortLabel, icon }) => ({
        kind: 'radio' as const,
        label,
        icon,
        tag: shortLabel,
        checked: layout.colSpan === colSpan,
        onSelect: () => resize(id, { colSpan }),
      }),
    ),
    { kind: 'separator' },
    {
      kind: 'pills',
      label: 'Tile Height',
      choices: HEIGHTS.map(({ rowSpan, label }) => ({
        label,
        tooltip: label,
        checked: layout.heightPx === undefined && layout.rowSpan === rowSpan,
        // The pixel height is cleared in the same patch, because neither pill counts as checked
        // while one is set.
        onSelect: () => resize(id, { rowSpan, heightPx: undefined }),
      })),
    },
    layout.heightPx !== undefined && {
      label: 'Reset',
      icon: RotateCcw,
      tag: `Custom: ${layout.heightPx}px`,
      onSelect: () => resize(id, { heightPx: undefined }),
    },
    { kind: 'separator' },
    {
      kind: 'menu',
      label: 'Move Tile',
      icon: Move,
      entries: MOVES.map(({ direction, ...row }) => ({ ...row, onSelect: () => step(id, direction) })),
    },
  ]
}

interface TileSizeMenuProps {
  tile: DashboardTile
  /** The width as shown, also during a resize. */
  colSpan: number
  arranging: TileArranging
}

/**
 * The label comes from colSpan and so follows a resize in progress, while the checked entries come
 * from the tile's stored layout.
 */
export const TileSizeMenu = ({ tile, colSpan, arranging }: TileSizeMenuProps) => (
  <Menu
    align="end"
    entries={listEntries(tile, arranging)}
    trigger={
      <Tooltip text="Choose tile width & height (or drag bottom-right corner)">
        <Button menu variant="muted" size="small" aria-label={`Size: ${formatTileColSpan(colSpan)}`}>
          {formatTileColSpan(colSpan)}
        </Button>
      </Tooltip>
    }
  />
)
