import { cx } from '@/frontend/ui/cx'
import { STATUSES } from '@/shared/insights/engine/scorecard/statusTexts'
import type { ScorecardStatus } from '@/shared/insights/scorecard/scorecardStatus'
import { chipStyle } from './statusTokens'

export const StatusGlyph = ({ status }: { status: ScorecardStatus }) => (
  <span aria-hidden="true" className="text-[9.5px] leading-none">
    {STATUSES[status].glyph}
  </span>
)

export const StatusPill = ({ status, compact = false }: { status: ScorecardStatus; compact?: boolean }) => (
  <span
    style={chipStyle(status)}
    className={cx(
      'inline-flex shrink-0 items-center gap-1 whitespace-nowrap rounded-full border font-semibold',
      compact ? 'h-5 px-1.5 text-2xs' : 'h-5.5 px-2 text-xs',
    )}
  >
    <StatusGlyph status={status} />
    {STATUSES[status].label}
  </span>
)
