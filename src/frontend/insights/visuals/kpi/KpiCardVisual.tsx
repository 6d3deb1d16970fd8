/*
 * Draws key figures either as compact tiles side by side or as a scrolling grid of cards. Rows,
 * shelves and filters are built into cards, and a card's index ties it to its measure on the y
 * shelf, its colour and its delay. A new name leaves through onChange as a changed y shelf, so the
 * only state held here is whether a label is being edited.
 */
import { Pencil } from 'lucide-react'
import { useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { resolveItemColor, resolvePrimaryColor } from '@/frontend/insights/charts/colors/resolveChartColors'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { useEntrance } from '@/frontend/insights/motion/entrance'
import { useDataEncoding } from '@/frontend/insights/visuals/useDataEncoding'
import { useReport } from '@/frontend/insights/visuals/useReport'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import { cx } from '@/frontend/ui/cx'
import { RenameField } from '@/frontend/ui/RenameField'
import { Truncate } from '@/frontend/ui/Truncate'
import { buildKpiCards, type KpiDataResult } from '@/shared/insights/engine/kpi/buildKpiData'
import { renameItem } from '@/shared/insights/recognition/countRows'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { CompactKpi, KPI_LABEL, KpiCard } from './KpiCard'

/**
 * Each card enters this much later than the one before it: the third waits 2 × 55 = 110 ms on top
 * of the entrance's own delay.
 */
const STAGGER_MS = 55
/** The scope holds for all figures, and may be wider than the last one. */
const LINES_ABOVE_SCOPE =
  '*:[border-image:linear-gradient(var(--border-subtle)_calc(100%-1.5rem),transparent_0)_1]'

interface LabelProps {
  label: string
  measure: ShelfItem
  /**
   * Gets undefined when the name is cleared.
   */
  onRename: (alias: string | undefined) => void
}

/**
 * A label that a click turns into a text field. The field starts with the alias, or with the shown
 * label if the alias is empty.
 */
const RenamableLabel = ({ label, measure, onRename }: LabelProps) => {
  const [isEditing, setIsEditing] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  const end = (byKey: boolean) => {
    // The button is mounted again only when this state has been rendered. Without flushSync its
    // ref would still be null on the next line, and the focus would be lost.
    flushSync(() => setIsEditing(false))
    if (byKey) button.current?.focus()
  }
  return isEditing ? (
    <RenameField
      aria-label="Edit KPI tile label"
      name={measure.alias || label}
      placeholder={measure.field || 'Display label'}
      onRename={onRename}
      onClear={() => onRename(undefined)}
      onEnd={end}
      className="-ml-1.75 h-6 min-w-32 max-w-full text-sm"
    />
  ) : (
    <button
      ref={button}
      type="button"
      title="Click to rename tile label"
      onClick={() => setIsEditing(true)}
      className={cx(
        KPI_LABEL,
        'group flex min-w-0 items-center gap-1.5 rounded-sm transition-colors hover:text-strong',
      )}
    >
      <Truncate>{label}</Truncate>
      <Pencil className="size-3 opacity-0 transition-opacity group-hover:opacity-100 group-focus-visible:opacity-100" />
    </button>
  )
}

/** One to four key figures, each with its change and its trend. */
export const KpiCardVisual = (props: VisualProps) => {
  const { settings, rows, filters, compactTile, presentationMode = false, motion, editing, onChange } = props
  const { y, colorConfig } = settings.encoding
  const theme = useChartTheme()
  const entrance = useEntrance(motion)
  const shelves = useDataEncoding(settings.encoding)
  const cards = useMemo(() => buildKpiCards(rows, shelves, filters), [rows, shelves, filters])
  // The names are the same labels that the colours are resolved by. The memo keeps the reported
  // object the same until the cards change, instead of passing a new one on each render.
  useReport(
    editing,
    useMemo(() => ({ colorNames: cards.map(({ label }) => label) }), [cards]),
  )

  // Undefined for no card as well as for several, so the branches below treat both alike.
  const [only] = cards.length === 1 ? cards : []
  const lookOf = (card: KpiDataResult, index: number) => ({
    card,
    color: only
      ? resolvePrimaryColor(theme, colorConfig)
      : resolveItemColor(card.label, index, theme, colorConfig, { usePrimaryForFirst: true }),
    entrance: entrance && { ...entrance, delayMs: entrance.delayMs + STAGGER_MS * index },
    epoch: motion?.epoch,
  })
  // Labels can only be renamed in the card grid, so editing rules out the compact form. Several
  // figures in presentation mode keep their cards unless the tile is compact.
  if (!editing && (compactTile || (only && presentationMode))) {
    const scope = presentationMode ? props.scope : undefined
    // A lone figure shows the scope beside its label. Several share one line below them, so that
    // it isn't repeated in each.
    const scopeBelow = !only && scope
    // Limits the width of the shared scope, which is aligned to the right, to keep it off the
    // first tile: with four cards it gets 100 - 100 / 4 = 75%.
    const hasComparison = cards.some(({ deltaPercent }) => deltaPercent !== null)
    return (
      <div className="relative h-full">
        <div
          className={cx(
            'grid h-full auto-cols-fr grid-rows-1 grid-flow-col divide-x divide-line',
            scopeBelow && LINES_ABOVE_SCOPE,
          )}
        >
          {cards.map((card, index) => (
            <CompactKpi
              // biome-ignore lint/suspicious/noArrayIndexKey: a card is its place on the shelf, whatever it is called
              key={index}
              {...lookOf(card, index)}
              cards={cards}
              hasLabel={presentationMode || !only}
              scope={only && scope}
            />
          ))}
        </div>
        {scopeBelow && (
          // None of the figures has room for it. Only the first has a comparison, which may reach down here.
          <div
            style={hasComparison ? { maxWidth: `${100 - 100 / cards.length}%` } : undefined}
            className="absolute right-0 bottom-1 flex px-4 text-muted text-xs"
          >
            <Truncate>{scope}</Truncate>
          </div>
        )}
      </div>
    )
  }
  // Auto margins centre the grid while there is room and shrink to zero when it is taller than its
  // container, so the first cards can still be reached by scrolling.
  return (
    <div className="@container flex h-full overflow-y-auto">
      <div
        // Across a whole screen, on a wall perhaps, the cards are read from afar.
        className={cx(
          'm-auto grid w-full gap-4 p-6 @min-[1200px]:[zoom:1.5] @min-[1800px]:[zoom:2]',
          only ? 'max-w-lg' : 'max-w-4xl @lg:grid-cols-2',
        )}
      >
        {cards.map((card, index) => {
          // Undefined if a card has no measure at its place on the shelf. Its label is then plain
          // text, even while editing.
          const measure = y[index]
          // `with` returns a copy, so the settings in the props aren't changed in place. It throws
          // for an index out of range, which the check for a measure rules out.
          const rename = (alias: string | undefined) =>
            measure && onChange({ encoding: { y: y.with(index, renameItem(measure, alias)) } })
          return (
            <KpiCard
              // biome-ignore lint/suspicious/noArrayIndexKey: a card is its place on the shelf, whatever it is called
              key={index}
              {...lookOf(card, index)}
              label={
                editing && measure ? (
                  <RenamableLabel label={card.label} measure={measure} onRename={rename} />
                ) : (
                  <Truncate className={KPI_LABEL}>{card.label}</Truncate>
                )
              }
            />
          )
        })}
      </div>
    </div>
  )
}
