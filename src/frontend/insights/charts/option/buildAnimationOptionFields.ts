import type { LineSeriesOption } from 'echarts/charts'

/** What a host asks of a chart's animation. */
export interface ChartAnimationConfig {
  /** True: the elements come one after the other. False: the chart stands still. Absent: they come together. */
  enabled?: boolean
  delayMs?: number
  /** In place of the chart's own duration. */
  durationMs?: number
  /** A still frame is being captured. */
  isExporting?: boolean
}

/** The animation of one kind of chart, where the host doesn't ask for another. */
interface ChartAnimationDefaults {
  durationMs: number
  updateDurationMs?: number
  /** A chart with more elements isn't animated. */
  threshold?: number
  staggerStepMs?: number
  staggerCapMs?: number
}

type AnimationFields = Pick<LineSeriesOption, Extract<keyof LineSeriesOption, `animation${string}`>>

export const STILL = {
  animation: false,
  animationDuration: 0,
  animationDelay: 0,
  animationDurationUpdate: 0,
} satisfies AnimationFields

export const buildAnimationOptionFields = (
  config: ChartAnimationConfig,
  defaults: ChartAnimationDefaults,
): AnimationFields => {
  if (config.isExporting || config.enabled === false) return { ...STILL }
  const delay = Math.max(0, config.delayMs ?? 0)
  const { threshold, updateDurationMs = 220, staggerStepMs = 0, staggerCapMs = 240 } = defaults
  const isStaggered = config.enabled === true && staggerStepMs > 0
  return {
    animation: true,
    animationDuration: Math.max(0, config.durationMs ?? defaults.durationMs),
    animationEasing: 'cubicOut',
    animationDurationUpdate: updateDurationMs,
    animationEasingUpdate: 'cubicOut',
    ...(threshold !== undefined && { animationThreshold: threshold }),
    ...(isStaggered
      ? { animationDelay: (index: number) => delay + Math.min(index * staggerStepMs, staggerCapMs) }
      : delay > 0 && { animationDelay: delay }),
  }
}
