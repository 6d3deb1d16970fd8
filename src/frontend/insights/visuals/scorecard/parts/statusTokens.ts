/*
 * Gives each status its theme colours and each perspective an accent. Chips take background, text
 * and border from `chipStyle`, while `getStatusTokens` joins the same colours with the entry in
 * `STATUSES`. `getEdgeColor` goes by rank: statuses ranked before `no_target` get their text
 * colour, and the others get undefined.
 */
import { STATUSES } from '@/shared/insights/engine/scorecard/statusTexts'
import type { ScorecardStatus } from '@/shared/insights/scorecard/scorecardStatus'

/** Colours as CSS values, which follow the theme. */
interface StatusColors {
  bg: string
  fg: string
  border: string
  /** The colour of rings and bars. */
  barColor: string
}

/**
 * The border is the text colour made partly transparent: a strength of 26 mixes 26% of it with 74%
 * transparent.
 */
const colorsOf = (tone: 'mint' | 'amber' | 'rose', borderStrength: number): StatusColors => {
  const fg = `var(--status-${tone}-fg)`
  const border = `color-mix(in srgb, ${fg} ${borderStrength}%, transparent)`
  return { bg: `var(--status-${tone}-bg)`, fg, border, barColor: fg }
}

const COLORS: Record<ScorecardStatus, StatusColors> = {
  exceeded: colorsOf('mint', 32),
  on_track: colorsOf('mint', 26),
  at_risk: colorsOf('amber', 30),
  off_track: colorsOf('rose', 32),
  error: colorsOf('rose', 38),
  no_target: {
    bg: 'var(--workspace-subtle)',
    fg: 'var(--text-secondary)',
    border: 'var(--border-hairline)',
    barColor: 'color-mix(in srgb, var(--primary-accent) 42%, var(--workspace-subtle))',
  },
}

/**
 * The colours are spread last, so they win over a key of the same name in `STATUSES`.
 */
export const getStatusTokens = (status: ScorecardStatus) => ({ ...STATUSES[status], ...COLORS[status] })

/** The style of a chip in a status's colours. */
export const chipStyle = (status: ScorecardStatus) => {
  const { bg, fg, border } = COLORS[status]
  return { background: bg, color: fg, borderColor: border }
}

/** Marks the edge of a metric that calls for attention. */
export const getEdgeColor = (status: ScorecardStatus): string | undefined =>
  STATUSES[status].rank < STATUSES.no_target.rank ? COLORS[status].fg : undefined

/**
 * The position is the slot, so moving an entry recolours perspectives.
 */
const ACCENTS = [
  'primary-accent',
  'warm-accent',
  'status-mint-fg',
  'status-sky-fg',
  'status-amber-fg',
  'status-rose-fg',
  'text-secondary',
  'text-muted',
]

/**
 * Slots wrap round after the last accent: slot 9 gives index 1, `--warm-accent`. A negative
 * remainder counts from the end, so -1 gives `--text-muted`.
 */
export const getPerspectiveAccentVar = (accentSlot: number): string =>
  `var(--${ACCENTS.at(accentSlot % ACCENTS.length)})`
