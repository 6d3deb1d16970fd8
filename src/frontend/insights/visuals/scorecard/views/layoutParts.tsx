import { ChevronRight } from 'lucide-react'
import type { ComponentProps, ComponentType, MouseEvent, ReactNode } from 'react'
import { getPerspectiveAccentVar } from '@/frontend/insights/visuals/scorecard/parts/statusTokens'
import type {
  MetricProps,
  MetricViewProps,
  ViewProps,
} from '@/frontend/insights/visuals/scorecard/scorecardView'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import type { ScorecardPerspectiveResult } from '@/shared/insights/engine/scorecard/scorecardResult'

export interface FrameProps extends ViewProps {
  children: ReactNode
}

export interface SectionProps extends FrameProps {
  /** Absent where perspectives aren't shown. */
  perspective: ScorecardPerspectiveResult | undefined
}

export interface PerspectiveProps extends ViewProps {
  perspective: ScorecardPerspectiveResult
}

/** One way to lay out the metrics. */
export interface MetricsLayout {
  Frame: ComponentType<FrameProps>
  Section: ComponentType<SectionProps>
  Metric: ComponentType<MetricViewProps>
}

export const PerspectiveToggle = ({ view: { browsing }, perspective }: PerspectiveProps) => {
  const isOpen = !browsing.isPerspectiveCollapsed(perspective)
  return (
    <button
      type="button"
      aria-expanded={isOpen}
      title={perspective.description}
      className="flex h-6 min-w-0 items-center gap-1.5 rounded-sm font-semibold text-xs uppercase tracking-[0.05em] transition-colors hover:text-accent"
      onClick={() => browsing.handleTogglePerspective(perspective)}
    >
      <ChevronRight className={cx('text-muted transition-transform', isOpen && 'rotate-90')} />
      <span
        style={{ background: getPerspectiveAccentVar(perspective.accentSlot) }}
        className="h-3.5 w-0.75 shrink-0 rounded-full"
      />
      <Truncate>{perspective.name}</Truncate>
    </button>
  )
}

/** The metric's name, which is the button that shows its details. */
export const MetricName = ({ view: { browsing }, metric: { id, name, description } }: MetricProps) => {
  const isExpanded = browsing.expandedMetricId === id
  return (
    <button
      type="button"
      aria-expanded={isExpanded}
      title={description}
      className="min-w-0 max-w-full rounded-sm text-left font-semibold"
      onClick={() => browsing.toggleMetric(id)}
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || !isExpanded) return
        event.preventDefault()
        event.stopPropagation()
        browsing.toggleMetric(id)
      }}
    >
      <Truncate>{name}</Truncate>
    </button>
  )
}

/** A row or card. A click on none of its controls shows or hides the details. */
export const MetricSurface = ({ view, metric, ...rest }: MetricProps & ComponentProps<'div'>) => {
  const toggle = ({ nativeEvent, currentTarget }: MouseEvent) => {
    // Looks at the event's path, as the clicked control may be gone by now.
    const isControl = (target: EventTarget) => target instanceof Element && target.matches('button, fieldset')
    if (nativeEvent.composedPath().some(isControl)) return
    view.browsing.toggleMetric(metric.id)
    // Focuses the metric's name, which handles Escape and Enter.
    currentTarget
      .querySelector<HTMLElement>('[aria-expanded]')
      ?.focus({ preventScroll: true, focusVisible: false })
  }
  // biome-ignore lint/a11y: the keyboard has the metric's name, a button inside it
  return <div onClick={toggle} {...rest} />
}
