import { useEffect, useMemo, useRef } from 'react'
import { countGridRows, inReadingOrder, resolveDashboardGrid } from '@/shared/insights/dashboard/grid'
import { rowUnitsToHeightPx } from '@/shared/insights/dashboard/tileSize'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { DashboardAnimation } from './motion/useDashboardAnimation'
import { DashboardTileCard } from './tile/DashboardTileCard'
import { applyGesture, useTileArrangement } from './useTileArrangement'

interface TileGridProps {
  tiles: DashboardTile[]
  isViewMode: boolean
  animation: DashboardAnimation
  onExpand: (tileId: string) => void
}

export const TileGrid = ({ tiles, ...card }: TileGridProps) => {
  const grid = useRef<HTMLDivElement>(null)
  const { gesture, arranging } = useTileArrangement(grid)
  const knownCount = useRef(tiles.length)
  useEffect(() => {
    // A new tile is the last of the list, and often lies below what is in sight.
    if (tiles.length > knownCount.current)
      grid.current?.lastElementChild?.scrollIntoView({ block: 'nearest' })
    knownCount.current = tiles.length
  }, [tiles.length])
  const gridRects = useMemo(() => resolveDashboardGrid(tiles), [tiles])
  const preview = gesture && resolveDashboardGrid(applyGesture(tiles, gesture))
  const readingOrder = [...gridRects.values()].sort(inReadingOrder)
  // The grid doesn't shrink during a drag: that would scroll the tiles away from the pointer.
  const rowCount = countGridRows([...gridRects.values(), ...(preview?.values() ?? [])])
  return (
    <div
      ref={grid}
      style={{ height: rowUnitsToHeightPx(rowCount) }}
      className="@container relative isolate [reading-flow:source-order]"
    >
      {/* Tiles keep their order in the page: when moved, an element loses the focus and enters again. */}
      {tiles.map((tile) => {
        const gridRect = gridRects.get(tile.id)
        const own = gesture?.tileId === tile.id ? gesture : undefined
        return (
          gridRect && (
            <DashboardTileCard
              {...card}
              key={tile.id}
              tile={tile}
              tileIndex={readingOrder.indexOf(gridRect)}
              gridRect={gridRect}
              previewRect={preview?.get(tile.id)}
              isMoving={own?.kind === 'move'}
              liveSize={own?.kind === 'resize' ? own.size : undefined}
              arranging={arranging}
            />
          )
        )
      })}
      {gesture?.kind === 'move' && <div className="absolute -inset-4 z-2 cursor-grabbing" />}
    </div>
  )
}
