/*
 * Draws a filter button with a count for each status that occurs, within the room the tile has.
 * The counts come from the whole result and not from the filtered list, so the buttons stay when a
 * filter is on and the user can go straight from one status to another. Presses go to the handler
 * of `useBrowsing`.
 */
import { StatusGlyph } from '@/frontend/insights/visuals/scorecard/parts/StatusPill'
import { chipStyle } from '@/frontend/insights/visuals/scorecard/parts/statusTokens'
import type { ViewProps } from '@/frontend/insights/visuals/scorecard/scorecardView'
import { cx } from '@/frontend/ui/cx'
import { STATUSES } from '@/shared/insights/engine/scorecard/statusTexts'
import { SCORECARD_STATUSES } from '@/shared/insights/scorecard/scorecardStatus'

/** How many metrics have each status; a press shows only those. */
export const StatusButtons = ({ view }: ViewProps) => {
  const { result, browsing, tileTier, isNarrowMatrix, presentationMode } = view
  const { activeStatusFilter, handleToggleStatusFilter } = browsing
  // Keeps the order of `SCORECARD_STATUSES`. The count is looked up under the key in `counted`,
  // not under the status itself.
  const present = SCORECARD_STATUSES.map((status) => ({
    status,
    count: result.statusCounts[STATUSES[status].counted],
  })).filter(({ count }) => count > 0)
  // Without the choice of a layout beside them, one more whole word fits.
  const mostWhole = presentationMode ? 5 : 4
  // With five statuses on a narrow wide tile, the labels are shortened beside the layout switch,
  // as 5 > 4, but stay whole in a presentation.
  const isCramped = tileTier === 'wide' && isNarrowMatrix && present.length > mostWhole
  // A medium tile shows the first four at most, with only glyph and count, so `title` and
  // `aria-label` carry the name. Elsewhere `undefined` as the end keeps them all.
  return present.slice(0, tileTier === 'medium' ? 4 : undefined).map(({ status, count }) => {
    const { label, shortLabel } = STATUSES[status]
    return (
      <button
        key={status}
        type="button"
        title={`Filter to ${label} metrics`}
        aria-label={`${count} ${label}`}
        aria-pressed={status === activeStatusFilter}
        style={chipStyle(status)}
        className={cx(
          'inline-flex h-5.5 items-center gap-1 whitespace-nowrap rounded-full border px-2 font-semibold text-xs tabular-nums transition',
          'hover:opacity-100 hover:ring-1 hover:ring-current/30 aria-pressed:ring-[1.5px] aria-pressed:ring-current',
          activeStatusFilter !== 'all' &&
            status !== activeStatusFilter &&
            tileTier !== 'medium' &&
            'opacity-48',
        )}
        onClick={() => handleToggleStatusFilter(status)}
      >
        <StatusGlyph status={status} />
        {count} {tileTier !== 'medium' && (isCramped ? shortLabel : label)}
      </button>
    )
  })
}
