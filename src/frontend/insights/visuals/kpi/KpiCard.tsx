import { ArrowDownRight, ArrowUpRight, Minus, TrendingUp } from 'lucide-react'
import type { ReactNode } from 'react'
import { type Entrance, enter } from '@/frontend/insights/motion/entrance'
import { useAnimatedNumber } from '@/frontend/insights/motion/useAnimatedNumber'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import { toneLook } from '@/frontend/ui/tone'
import { useSize } from '@/frontend/ui/useSize'
import { isCount, type KpiDataResult } from '@/shared/insights/engine/kpi/buildKpiData'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { fitNumberScale } from '@/shared/insights/numbers/numberScale'
import { KpiInlineSparkline } from './KpiInlineSparkline'

interface CardProps {
  card: KpiDataResult
  color: string
  entrance: Entrance | undefined
  /** The host's epoch, even without an entrance: a card that is revealed late doesn't count again. */
  epoch: number | undefined
}

const writeFigure = (
  { value, format }: KpiDataResult,
  { shown = value, isShort = false }: { shown?: number | null; isShort?: boolean } = {},
): string =>
  formatInsightNumber(shown, format, {
    compactAxis: isShort,
    // The final value sets the scale: a small percentage on the way up would look like a fraction.
    scale: fitNumberScale({ min: 0, max: Math.abs(value ?? 0) }),
  })

const KpiAnimatedNumberText = ({ card, isShort, entrance, epoch }: CardProps & { isShort: boolean }) => {
  const shown = useAnimatedNumber(card.value, {
    enabled: entrance !== undefined,
    delayMs: entrance?.delayMs,
    epoch,
  })
  return writeFigure(card, { shown, isShort })
}

const Stripe = ({ color, entrance }: CardProps) => (
  <span
    key={entrance?.epoch}
    style={{ background: color, ...enter(entrance, 'grow', 360) }}
    className="absolute inset-x-0 top-0 h-0.75 origin-left"
  />
)

const DeltaPill = ({ card: { deltaPercent }, entrance, children }: CardProps & { children?: ReactNode }) => {
  if (deltaPercent === null) return null
  const [Icon, look] =
    deltaPercent > 0
      ? [ArrowUpRight, toneLook.mint]
      : deltaPercent < 0
        ? [ArrowDownRight, toneLook.rose]
        : [Minus, toneLook.neutral]
  return (
    <span
      key={entrance?.epoch}
      style={enter(entrance, 'pop', 240, 240)}
      className={cx(
        'inline-flex h-5.5 min-w-0 items-center gap-0.5 rounded-full pr-2 pl-1.5 font-semibold text-sm tabular-nums',
        look,
      )}
    >
      <Icon />
      <Truncate>
        {formatPercentage(deltaPercent, true)}
        {children}
      </Truncate>
    </span>
  )
}

const Basis = ({ card: { filteredRowCount, aggregation }, color }: CardProps) => {
  const isSingle = filteredRowCount === 1
  const saysAggregation = aggregation !== 'NONE' && (!isSingle || isCount(aggregation))
  return (
    <p className="flex items-center gap-1.5 border-line border-t pt-3 text-muted text-sm">
      <TrendingUp style={{ color }} />
      <Truncate className="flex-1">
        {isSingle ? 'Single summary value' : `${filteredRowCount.toLocaleString()} rows aggregated`}
      </Truncate>
      {saysAggregation && <span className="font-mono text-xs">{aggregation}</span>}
    </p>
  )
}

export const KPI_LABEL = 'font-semibold text-secondary text-xs uppercase tracking-[0.06em]'

const DIGIT_WIDTH_EM = 0.6
const CARD_FIGURE_PX = 30
const CARD_PADDING_PX = 20

/** One of a grid of cards. Its label comes from outside, where it may be renamed. */
export const KpiCard = ({ label, ...props }: CardProps & { label: ReactNode }) => {
  const { card, color, entrance } = props
  const { ref, width } = useSize()
  const figure = writeFigure(card)
  const isShort = width > 0 && width - 2 * CARD_PADDING_PX < figure.length * DIGIT_WIDTH_EM * CARD_FIGURE_PX
  return (
    <article
      ref={ref}
      aria-label={card.label}
      className="kx-glass-card relative flex min-w-0 flex-col rounded-2xl border border-line bg-subtle p-5 shadow-card"
    >
      <span className="pointer-events-none absolute -inset-px overflow-hidden rounded-[inherit]">
        <Stripe {...props} />
      </span>
      <div className="flex h-6 items-center">{label}</div>
      <div className="flex flex-wrap items-center justify-between gap-x-3">
        <strong
          title={isShort ? figure : undefined}
          className="max-w-full select-text truncate font-bold text-[30px] tabular-nums leading-10 tracking-tight"
        >
          <KpiAnimatedNumberText {...props} isShort={isShort} />
        </strong>
        <DeltaPill {...props} />
      </div>
      {card.comparisonLabel !== undefined && (
        <p className="flex gap-1 text-muted text-sm">
          <Truncate>vs {card.comparisonLabel}:</Truncate>
          <b className="font-semibold text-secondary tabular-nums">
            {formatInsightNumber(card.comparisonValue, card.format)}
          </b>
        </p>
      )}
      <div className="mt-auto pt-4">
        {card.sparkline.length >= 2 ? (
          <KpiInlineSparkline card={card} color={color} height={64} entrance={entrance} />
        ) : (
          <Basis {...props} />
        )}
      </div>
    </article>
  )
}

/** A figure that would need a smaller font is written short. */
const LEAST_FIGURE_PX = 16
const TILE_PADDING_PX = 16
/** A lower tile, such as one with its edit bar, has no room for both a label and a change. */
const ROOMY_PX = 80
/** From this height on the trend lies below the figure, across the tile. */
const TALL_PX = 170

interface CompactProps extends CardProps {
  /** All cards of the tile, as their figures have the same size. */
  cards: KpiDataResult[]
  hasLabel: boolean
  /** What the tile is filtered by. */
  scope: string | undefined
}

/** A figure that fills a tile, or its share of one. Where the tile's title doesn't name it, it shows its label. */
export const CompactKpi = ({ cards, hasLabel, scope, ...props }: CompactProps) => {
  const { card, color, entrance } = props
  const { label, comparisonLabel, comparisonValue, deltaPercent, format, sparkline } = card
  const comparison = `${comparisonLabel}: ${formatInsightNumber(comparisonValue, format)}`
  const { ref, width, height } = useSize()
  const fitFigure = (card: KpiDataResult) => {
    const whole = writeFigure(card)
    const isShort = width > 0 && width - 2 * TILE_PADDING_PX < whole.length * DIGIT_WIDTH_EM * LEAST_FIGURE_PX
    return { whole, isShort, figure: writeFigure(card, { isShort }) }
  }
  const { whole, isShort, figure } = fitFigure(card)
  const mostDigits = Math.max(...cards.map((card) => fitFigure(card).figure.length))
  const isTall = height >= TALL_PX
  const hasTrend = sparkline.length >= 2
  const hasDelta = deltaPercent !== null && !(hasLabel && height > 0 && height < ROOMY_PX)
  // A figure is never cut off: first its trend goes, then its font shrinks, at last it is written short.
  const fontSize = `min(${isTall ? 44 : hasLabel ? 28 : 24}px, 100cqw / ${mostDigits * DIGIT_WIDTH_EM})`
  return (
    <article
      ref={ref}
      aria-label={label}
      className={cx(
        '@container relative h-full min-h-0 min-w-0 px-4',
        isTall
          ? cx('flex flex-col py-4', !hasTrend && 'justify-center')
          : 'grid grid-cols-[minmax(0,auto)_minmax(0,1fr)] content-center items-center',
      )}
    >
      <Stripe {...props} />
      {hasLabel && (
        <div className="col-span-2 flex">
          <Truncate className={KPI_LABEL}>{label}</Truncate>
          {scope && <Truncate className="ml-2 shrink-9999 text-muted text-xs">{scope}</Truncate>}
        </div>
      )}
      <div className="min-w-0">
        <strong
          data-figure={figure}
          title={isShort ? whole : undefined}
          style={{ fontSize }}
          // A hidden copy of the final figure keeps the width while the number counts up.
          className={cx(
            'grid whitespace-nowrap font-bold tabular-nums tracking-tight after:invisible after:h-0 after:content-[attr(data-figure)]',
            isTall ? 'leading-14' : hasLabel ? 'leading-9' : 'leading-8',
          )}
        >
          <KpiAnimatedNumberText {...props} isShort={isShort} />
        </strong>
        {hasDelta && (
          <p title={comparison} className="flex items-center gap-2 text-muted text-xs">
            <DeltaPill {...props}> vs {comparisonLabel}</DeltaPill>
            <Truncate className="shrink-1000 @max-md:hidden">{comparison}</Truncate>
          </p>
        )}
      </div>
      {hasTrend && isTall && (
        <div className="mt-auto">
          <KpiInlineSparkline
            card={card}
            color={color}
            height={Math.round(Math.min(height - 130, height * 0.6))}
            entrance={entrance}
          />
        </div>
      )}
      {hasTrend && !isTall && (
        <div className="@container ml-auto w-full max-w-40">
          <div className="pl-4 @max-[64px]:hidden">
            <KpiInlineSparkline card={card} color={color} height={hasLabel ? 44 : 36} entrance={entrance} />
          </div>
        </div>
      )}
    </article>
  )
}
