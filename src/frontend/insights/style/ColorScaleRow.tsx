/*
 * Shows a captioned dropdown in which each palette or ramp carries a small preview of its colours.
 * The caller passes the scales and the chosen id; the row keeps no state and reports a pick as an
 * id through onChange.
 */
import { cx } from '@/frontend/ui/cx'
import { Select } from '@/frontend/ui/overlay/Select'

interface ColorScale<Id extends string> {
  /**
   * What value is compared with and what onChange reports, so it has to be unique among the
   * scales.
   */
  id: Id
  label: string
  description: string
  /**
   * Drawn from left to right. The strings go into a style as they are, so each has to be a valid
   * CSS colour.
   */
  colors: readonly string[]
}

/**
 * A gradient spreads its colours evenly, so three of them sit at 0, 50 and 100 percent. The other
 * shapes draw one mark for each colour.
 */
const Preview = ({ colors, shape }: { colors: readonly string[]; shape: Shape }) =>
  shape === 'gradient' ? (
    <span
      style={{ background: `linear-gradient(to right, ${colors.join(', ')})` }}
      className="h-2.5 w-12 @max-4xl:w-9 shrink-0 rounded-full"
    />
  ) : (
    <span className="flex shrink-0 gap-0.5">
      {colors.map((color, index) => (
        <span
          // biome-ignore lint/suspicious/noArrayIndexKey: two steps may have one colour
          key={index}
          style={{ background: color }}
          className={cx(
            'inset-ring inset-ring-strong/10 size-2.5 @max-4xl:size-1.5',
            shape === 'circle' ? 'rounded-full' : 'rounded-[3px]',
          )}
        />
      ))}
    </span>
  )

type Shape = 'circle' | 'rounded' | 'gradient'

interface ColorScaleRowProps<Id extends string> {
  caption: string
  /** For screen readers. Absent: the caption. */
  name?: string
  scales: ColorScale<Id>[]
  shape: Shape
  /** An unknown value shows the first scale. */
  value: Id | undefined
  onChange: (id: Id) => void
}

/** A choice of palettes or ramps, each with its colours. */
export const ColorScaleRow = <Id extends string>({
  caption,
  name = caption,
  scales,
  shape,
  value,
  onChange,
}: ColorScaleRowProps<Id>) => {
  // The fallback affects only what is shown: onChange isn't called, so the caller's value stays
  // unknown until the user picks. An empty list leaves chosen undefined, hence the optional access
  // below.
  const chosen = scales.find(({ id }) => id === value) ?? scales[0]
  return (
    <div className="flex flex-col py-1.5">
      <span className="mb-1 font-medium text-secondary text-sm">{caption}</span>
      <Select
        size="small"
        label={`${name}: ${chosen?.label}`}
        options={scales.map(({ id, label, description, colors }) => ({
          value: id,
          label,
          hint: description,
          preview: <Preview colors={colors} shape={shape} />,
        }))}
        value={chosen?.id}
        onChange={onChange}
      />
    </div>
  )
}
