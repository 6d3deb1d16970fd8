/*
 * Shows the overall health score as a ring with a number that counts up on entrance. The arc and
 * the number get the same score and epoch, so a new entrance restarts both. Without a score, the
 * track and the given text remain, and the label for screen readers says that nothing is scored
 * yet.
 */
import { type Entrance, enter } from '@/frontend/insights/motion/entrance'
import { useAnimatedNumber } from '@/frontend/insights/motion/useAnimatedNumber'
import type { ScorecardResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { writeNumber } from '@/shared/typedValues'
import { getStatusTokens } from './statusTokens'

/**
 * The keys are the ring's outer sizes in pixels, and RingProps accepts no others. A sublabel of 0
 * leaves out the "/100" line.
 */
const SIZES = {
  84: { strokeWidth: 7, numeral: 22, sublabel: 9.5 },
  68: { strokeWidth: 6, numeral: 18, sublabel: 9.5 },
  52: { strokeWidth: 5, numeral: 14, sublabel: 8.5 },
  48: { strokeWidth: 5, numeral: 12, sublabel: 0 },
}

interface RingProps {
  result: Pick<ScorecardResult, 'healthScore0to100' | 'healthScoreText' | 'healthStatus'>
  size: keyof typeof SIZES
  entrance: Entrance | undefined
}

export const HealthScoreRing = ({
  result: { healthScore0to100: score, healthScoreText, healthStatus },
  size,
  entrance,
}: RingProps) => {
  const { strokeWidth, numeral, sublabel } = SIZES[size]
  const { barColor, label } = getStatusTokens(healthStatus)
  // Counting ends at the number as it is written, not at the exact score, so the last step doesn't
  // jump. On the way whole numbers are shown, and once the target is reached the original text
  // takes over. The text must therefore be readable as a number whenever there is a score.
  const shown = score === null ? null : Number(healthScoreText)
  const counted = useAnimatedNumber(shown, {
    enabled: entrance !== undefined,
    durationMs: 680,
    delayMs: (entrance?.delayMs ?? 0) + 60,
    epoch: entrance?.epoch,
  })
  // A stroke is centred on its radius, so the stroke width is subtracted: size 84 gives 38.5, and
  // the outer edge lies at 42, exactly on the box. The arc sets its path length to 100, so its
  // offset is simply 100 minus the score, whatever the size.
  const circle = { cx: size / 2, cy: size / 2, r: (size - strokeWidth) / 2, fill: 'none', strokeWidth }
  return (
    <div
      role="img"
      aria-label={
        score === null
          ? 'No scored metrics yet'
          : `Composite Scorecard Health Score ${healthScoreText} out of 100, ${label}`
      }
      title={score === null ? undefined : `${writeNumber(score.toFixed(1))} / 100 · ${label}`}
      style={{ width: size, height: size }}
      className="relative grid shrink-0 place-content-center text-center leading-none"
    >
      <svg
        aria-hidden="true"
        viewBox={`0 0 ${size} ${size}`}
        className="absolute inset-0 -rotate-90 overflow-visible"
      >
        <circle {...circle} className="stroke-rail" />
        {score !== null && (
          <circle
            key={entrance?.epoch}
            {...circle}
            pathLength={100}
            strokeLinecap="round"
            strokeDasharray="100 100"
            strokeDashoffset={100 - score}
            style={{ color: barColor, ...enter(entrance, 'sweep', 720, 60) }}
            className="stroke-current dark:drop-shadow-[0_0_6px_color-mix(in_srgb,currentcolor_35%,transparent)]"
          />
        )}
      </svg>
      <b style={{ fontSize: numeral }} className="font-bold tabular-nums tracking-tight">
        {counted === null || counted === shown ? healthScoreText : Math.round(counted)}
      </b>
      {sublabel > 0 && score !== null && (
        <span style={{ fontSize: sublabel }} className="mt-0.5 text-muted">
          /100
        </span>
      )}
    </div>
  )
}
