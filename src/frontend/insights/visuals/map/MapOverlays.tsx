/*
 * Small controls and notes that accompany the map: zoom buttons, a badge that opens the list of
 * places not found, and a count of mapped rows. They hold no map state of their own; the numbers
 * and the callbacks come from the parent. Container queries move, shorten or visually hide parts
 * of them when the map is narrow.
 */
import { Maximize2, Minus, Plus, TriangleAlert, X } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Popover } from '@/frontend/ui/overlay/Popover'
import { Truncate } from '@/frontend/ui/Truncate'
import type { GeoAggregateResult } from '@/shared/insights/engine/geo/geoData'

/**
 * Caps the rows in the popover, not the numbers: with 45 unmatched entries the title says 45 and
 * the list shows the first 30.
 */
const LISTED_UNMATCHED = 30

/**
 * The buttons only report clicks. The parent passes them on to whichever basemap is mounted.
 */
interface ZoomControlsProps {
  onZoomIn: () => void
  onZoomOut: () => void
  /**
   * Does more than zoom: the parent also clears the kept viewport here.
   */
  onFit: () => void
}

/** Over a narrow map they would cover places, so they stand below it. */
export const ZoomControls = ({ onZoomIn, onZoomOut, onFit }: ZoomControlsProps) => (
  <div className="absolute top-3 right-3 grid rounded-lg border border-hairline bg-surface p-0.5 shadow-low @max-[480px]:static @max-[480px]:flex @max-[480px]:border-0 @max-[480px]:bg-transparent @max-[480px]:shadow-none">
    <IconButton size="small" icon={Plus} label="Zoom in" onClick={onZoomIn} />
    <IconButton size="small" icon={Minus} label="Zoom out" onClick={onZoomOut} />
    <IconButton size="small" icon={Maximize2} label="Fit map to view" onClick={onFit} />
  </div>
)

/**
 * Rendered by the parent only when unmatchedRowCount is above zero, as it has no wording for an
 * empty list.
 */
export const UnmatchedBadge = ({
  geoData: { unmatched, unmatchedRowCount },
}: {
  geoData: GeoAggregateResult
}) => {
  // Counts entries of the unmatched list, while the trigger counts rows, so the two numbers may
  // differ. The list uses rawValue as its key and relies on each value appearing once.
  const title = `Unmatched Locations (${unmatched.length})`
  return (
    <Popover
      label={title}
      side="top"
      align="end"
      className="flex w-72 flex-col"
      trigger={
        <Button variant="warning" size="small" pill icon={TriangleAlert}>
          {unmatchedRowCount.toLocaleString()} unmatched
        </Button>
      }
    >
      {(close) => (
        <>
          <header className="flex items-center border-line border-b py-1.5 pr-1.5 pl-3">
            <h3 className="flex-1 font-semibold text-sm">{title}</h3>
            <IconButton size="small" icon={X} label="Close" onClick={close} />
          </header>
          <ul className="max-h-60 overflow-y-auto py-1">
            {unmatched.slice(0, LISTED_UNMATCHED).map(({ rawValue, reason, count }) => (
              <li key={rawValue} className="flex items-center gap-3 px-3 py-1">
                <div className="min-w-0 flex-1">
                  <Truncate className="select-text text-sm">{rawValue}</Truncate>
                  <Truncate className="text-muted text-xs">{reason}</Truncate>
                </div>
                <span className="font-mono text-secondary text-xs">{count.toLocaleString()}</span>
              </li>
            ))}
          </ul>
        </>
      )}
    </Popover>
  )
}

/** `drawn`: how many of the rows have a pin, where that isn't all of them. */
export const MappedCount = ({ mapped, drawn }: { mapped: number; drawn?: number }) => (
  <p className="rounded-full bg-surface px-2 py-0.5 text-muted text-xs @max-[360px]:sr-only">
    <span className="@max-[520px]:sr-only">Offline Vector Map · </span>
    {mapped.toLocaleString()} mapped
    {drawn !== undefined && ` · first ${drawn.toLocaleString()} shown`}
  </p>
)
