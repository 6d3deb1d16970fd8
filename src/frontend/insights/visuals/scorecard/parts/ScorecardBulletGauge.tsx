/*
 * Draws a metric's gauge as HTML layers on a rail, positioned in percent so that it follows the
 * available width. The presence of a band start decides between two sets of layers: a marker
 * against a band, or a bar against a target. The outer component adds what both share: the zero
 * line, the overflow sign and the hover callback. It is hidden from screen readers, so the figures
 * must also be told elsewhere.
 */
import { type Entrance, enter } from '@/frontend/insights/motion/entrance'
import { cx } from '@/frontend/ui/cx'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { getStatusTokens } from './statusTokens'

interface GaugeProps {
  metric: Pick<ScorecardMetricResult, 'status' | 'polarity' | 'actual' | 'bullet'>
  compact?: boolean
  entrance?: Entrance
  /** Gets the gauge when the pointer enters it, and null when it leaves. */
  onHoverTip?: (gauge: Element | null) => void
}

/**
 * Diagonal stripes in two shades of mint, repeating after 8 pixels, mark the part of a bar that
 * lies beyond its target.
 */
const STRIPES =
  'repeating-linear-gradient(135deg, color-mix(in srgb, var(--status-mint-fg) 72%, var(--workspace-bg)) 0 4px, var(--status-mint-fg) 4px 8px)'

const span = (start: number, width: number) => ({ left: `${start}%`, width: `${width}%` })

/**
 * The band is at least 2 percent wide, so one from 40 to 41 is drawn from 40 to 42. A thin line
 * leads from the left end to the actual, whose marker is left out when the actual is null.
 */
const BandLayers = ({ metric: { bullet, actual, status }, compact }: GaugeProps) => {
  // The gauge renders these layers when the band start is defined. The defaults satisfy the
  // optional types.
  const { actualPct, bandStartPct = 0, bandEndPct = 0 } = bullet
  return (
    <>
      <span
        style={span(bandStartPct, Math.max(2, bandEndPct - bandStartPct))}
        className="absolute inset-y-0 border-mint-fg border-x-[1.5px] bg-mint-fg/20"
      />
      <span style={span(0, actualPct)} className="absolute top-1/2 h-0.5 -translate-y-1/2 bg-muted/32" />
      {actual !== null && (
        <span
          style={{ left: `${actualPct}%`, background: getStatusTokens(status).barColor }}
          className={cx(
            '-translate-1/2 absolute top-1/2 rounded-full shadow-card ring-2 ring-surface',
            compact ? 'h-3 w-2' : 'h-3.5 w-2.5',
          )}
        />
      )}
    </>
  )
}

/**
 * For lower_better, the stretch up to the target is tinted as the good range. The solid bar and
 * the stripes share one wrapper that grows from the left, so they enter as a single bar. The
 * target line comes last and lies on top.
 */
const BarLayers = ({ metric: { bullet, actual, status, polarity }, compact, entrance }: GaugeProps) => {
  const { actualPct, targetPct } = bullet
  const { barColor, tone } = getStatusTokens(status)
  // Splits the bar at the target: with a target at 80 and an actual at 95, it is solid up to 80
  // and striped for the remaining 15. The null check also lets TypeScript treat targetPct as a
  // number wherever isPast is true, so it must stay in this constant.
  const isPast =
    polarity === 'higher_better' && tone === 'mint' && targetPct !== null && actualPct > targetPct
  return (
    <>
      {polarity === 'lower_better' && targetPct !== null && (
        <span style={span(0, targetPct)} className="absolute inset-y-0 rounded-l-full bg-mint-fg/13" />
      )}
      {actual !== null && (
        <span style={enter(entrance, 'grow', 540, 90)} className="absolute inset-0 origin-left">
          <span
            style={{ ...span(0, isPast ? targetPct : actualPct), background: barColor }}
            className={cx('absolute inset-y-0', isPast ? 'rounded-l-full' : 'rounded-full')}
          />
          {isPast && (
            <span
              style={{ ...span(targetPct, Math.max(1.5, actualPct - targetPct)), background: STRIPES }}
              className="absolute inset-y-0 rounded-r-full"
            />
          )}
        </span>
      )}
      {targetPct !== null && (
        <span
          style={{ left: `${targetPct}%`, ...(tone === 'mint' && enter(entrance, 'pulse', 340, 500)) }}
          className={cx(
            '-translate-1/2 absolute top-1/2 w-0.5 rounded-full bg-strong outline-[1.5px] outline-surface',
            compact ? 'h-3.5' : 'h-4',
          )}
        />
      )}
    </>
  )
}

/** A metric's actual against its target or band. */
export const ScorecardBulletGauge = (props: GaugeProps) => {
  const { metric, compact, entrance, onHoverTip } = props
  // A zero line close to either end would merge with the edge of the rail, so it is drawn just
  // between 1 and 99 percent.
  const { bandStartPct, zeroPct = 0, isOverflow } = metric.bullet
  // The padding on the right is there with or without an overflow, so the "+" has room and rails
  // keep the same width. The epoch as key remounts the rail, which replays its entrance.
  return (
    <div
      aria-hidden="true"
      className="relative flex h-4 items-center pr-2.5"
      onPointerEnter={({ currentTarget }) => onHoverTip?.(currentTarget)}
      onPointerLeave={() => onHoverTip?.(null)}
    >
      <div
        key={entrance?.epoch}
        className={cx('relative flex-1 rounded-full bg-rail', compact ? 'h-2' : 'h-2.5')}
      >
        {bandStartPct === undefined ? <BarLayers {...props} /> : <BandLayers {...props} />}
        {zeroPct > 1 && zeroPct < 99 && (
          <span style={{ left: `${zeroPct}%` }} className="absolute -inset-y-0.5 w-px bg-muted/60" />
        )}
      </div>
      {isOverflow && (
        <b
          title="Exceeds 125% visual gauge scale"
          style={{ color: getStatusTokens(metric.status).fg }}
          className="absolute right-0 font-bold text-xs"
        >
          +
        </b>
      )}
    </div>
  )
}
