/*
 * Shows the readability, opacity, tint and blur of a background and sends each change on as a
 * partial style through `restyle`, which lays it over the current config. The values come from
 * `choice.style` at each render, so nothing is stored here. With no picture shown the whole
 * fieldset is disabled.
 */
import { RotateCcw } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { ColorSwatches } from '@/frontend/ui/ColorSwatches'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Slider } from '@/frontend/ui/Slider'
import { Switch } from '@/frontend/ui/Switch'
import { BACKGROUND_TINTS } from '@/shared/appearance/background'
import { BACKGROUND_TINT_PRESETS } from '@/shared/appearance/backgroundLayers'
import type { BackgroundChoice } from './backgroundChoice'

const INTENSITY_OPTIONS = [
  { value: 'subtle', label: 'Subtle' },
  { value: 'balanced', label: 'Balanced' },
  { value: 'vivid', label: 'Vivid' },
] as const

/**
 * Picking this passes `tint: undefined`, which overwrites the old tint when the change is spread
 * over the config. The paint is a diagonal stripe: a gradient stop at 0 can't lie before the one
 * ahead of it, so it moves up to 45% or 55% and the edges come out hard.
 */
const NO_TINT = {
  tint: undefined,
  value: 'linear-gradient(135deg, var(--workspace-bg) 45%, var(--text-muted) 0 55%, var(--workspace-bg) 0)',
  label: 'Tint: None',
}

/**
 * `value` is both the swatch's paint and its key: the control reports a colour, and the tint is
 * looked up from it. Two tints of one colour would both come out as the first.
 */
const TINT_OPTIONS = [
  NO_TINT,
  ...BACKGROUND_TINTS.map((tint) => {
    const { color, label } = BACKGROUND_TINT_PRESETS[tint]
    return { tint, value: color, label: `Tint: ${label}` }
  }),
]

/** No control reports an unchanged value: the home view would take it for a choice against its holiday. */
export const StyleControls = ({ choice: { shown, style, restyle, reset } }: { choice: BackgroundChoice }) => (
  <fieldset
    disabled={shown.kind === 'none'}
    className="grid grid-cols-[auto_auto_auto_minmax(0,1fr)] items-center gap-x-3 gap-y-1.5 border-line border-t bg-subtle px-4 py-2.5"
  >
    <Caption>Style</Caption>
    <SegmentedControl
      aria-label="Background readability intensity"
      options={INTENSITY_OPTIONS}
      value={style.intensity}
      onChange={(intensity) => restyle({ intensity })}
    />
    <Caption className="ml-3">Opacity</Caption>
    <Slider
      aria-label="Background image opacity"
      min={10}
      max={100}
      step={5}
      value={style.opacity ?? 100}
      format={(percent) => `${percent}%`}
      onChange={(opacity) => restyle({ opacity })}
    />
    <Caption>Tint</Caption>
    <ColorSwatches
      aria-label="Background atmospheric tint"
      colors={TINT_OPTIONS}
      value={(TINT_OPTIONS.find(({ tint }) => tint === style.tint) ?? NO_TINT).value}
      onChange={(color) => restyle({ tint: TINT_OPTIONS.find(({ value }) => value === color)?.tint })}
    />
    <Caption className="ml-3">Blur</Caption>
    <div className="flex items-center justify-between">
      <Switch aria-label="Soft blur background" checked={style.blur} onChange={(blur) => restyle({ blur })} />
      <Button size="small" icon={RotateCcw} onClick={reset}>
        Reset
      </Button>
    </div>
  </fieldset>
)
