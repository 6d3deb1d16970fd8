/*
 * Lets the user choose one colour, from a row that shows the current one and opens a popover. The
 * row turns the colour into hex and hands it on; the swatches, the system picker and the hex field
 * then report through the same onChange. None of them keeps the choice: it has to come back
 * through the color prop, from which the marks and previews are drawn. The local state is the text
 * being typed into the hex field and the list of swatch buttons, which the keyboard needs to move
 * the focus.
 */
import { Check, Pipette, RotateCcw } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Popover } from '@/frontend/ui/overlay/Popover'
import { TextField } from '@/frontend/ui/TextField'
import { Truncate } from '@/frontend/ui/Truncate'
import { colorToHex, normalizeHexColor } from '@/shared/appearance/color'
import { getContrastingTextColor } from '@/shared/appearance/contrast'
import { COLOR_PICKER_SWATCHES, findNextSwatch, GRID_COLUMNS, type Swatch } from './pickerSwatches'

interface ColorProps {
  label: string
  /**
   * Need not be hex: ColorSwatchRow converts it before the popover compares it with the swatches.
   */
  color: string
  /** The colour is the user's own, not the theme's or the palette's. */
  isOverridden: boolean
  /** With `#RRGGBB`. */
  onChange: (hex: string) => void
  onReset: () => void
}

/**
 * Counts the # as well as the six digits.
 */
const HEX_LENGTH = 7

/** Six digits count at once; three only when the typing ends. */
const HexField = ({ hex, onChange }: { hex: string; onChange: ColorProps['onChange'] }) => {
  // Undefined while there is no draft, and the field then shows the hex prop. An empty string is a
  // draft too, so the field can be emptied without the old colour jumping back in.
  const [typed, setTyped] = useState<string>()
  const report = (text: string | undefined) => {
    const color = normalizeHexColor(text)
    // Text that normalizeHexColor turns down is dropped here without a message, and the colour
    // stays as it was.
    if (color) onChange(color)
  }
  const handleHexInputChange = (text: string) => {
    const bare = text.replace(/\s/g, '')
    // Puts a # in front if there is none and cuts the text to seven characters: "25 63EB" becomes
    // "#2563EB", and a longer paste keeps its first six digits. Emptied text stays empty and
    // doesn't turn into a lone #.
    const draft = bare && `#${bare.replace(/^#/, '')}`.slice(0, HEX_LENGTH)
    setTyped(draft)
    // A short code such as #ABC has four characters and may be the start of a longer one, so it
    // waits for commitHexDraft.
    if (draft.length === HEX_LENGTH) report(draft)
  }
  const commitHexDraft = () => {
    report(typed)
    // Without a draft the field shows the hex prop again, so text that was no colour gives way to
    // the current one. A blur that follows Enter finds no draft left to report.
    setTyped(undefined)
  }
  return (
    <TextField
      size="small"
      aria-label="Hex color code"
      placeholder="#RRGGBB"
      value={(typed ?? hex).toUpperCase()}
      onChange={handleHexInputChange}
      onBlur={commitHexDraft}
      onKeyDown={(event) => event.key === 'Enter' && commitHexDraft()}
      className="flex-1 font-mono"
    />
  )
}

const ColorPickerPopover = ({ label, color: hex, isOverridden, onChange, onReset }: ColorProps) => {
  const { series } = useChartTheme()
  // One list for both grids, in the order of `all`, so that the arrow keys can cross from the
  // theme's colours to the curated ones.
  const buttons = useRef<(HTMLButtonElement | null)[]>([])
  // Converted because swatches are matched with the current colour as plain strings.
  const ofTheme = series.map((color, index) => ({ hex: colorToHex(color), name: `Theme ${index + 1}` }))
  const all = [...ofTheme, ...COLOR_PICKER_SWATCHES]
  // The one swatch that Tab reaches and that is marked for autofocus. It is the first with the
  // current colour, so a colour in both grids has its stop among the theme's. If no swatch has it,
  // findIndex gives -1 and Math.max makes that swatch 0.
  const first = Math.max(
    0,
    all.findIndex((swatch) => swatch.hex === hex),
  )

  const handleSwatchGridKeyDown = (event: KeyboardEvent, index: number) => {
    const next = findNextSwatch(event.key, index, all.length)
    if (next === undefined) return
    // Keeps an arrow key, Home or End from scrolling as well as moving the focus. Other keys have
    // returned above and keep their usual effect.
    event.preventDefault()
    buttons.current[next]?.focus()
  }
  // The offset is the place in `all` of the grid's first swatch. The second grid gets
  // GRID_COLUMNS, which relies on the theme having exactly eight series colours. With another
  // number, the button refs, the Tab stop and the arrow keys would no longer agree with `all`.
  const drawGrid = (title: string, name: string, swatches: Swatch[], offset: number) => (
    <div>
      <h4 className="mb-1.5 font-semibold text-muted text-xs">{title}</h4>
      <fieldset aria-label={name} className="grid grid-cols-[repeat(8,20px)] justify-between gap-y-1.5">
        {swatches.map((swatch, index) => (
          <button
            key={swatch.name}
            ref={(button) => {
              buttons.current[offset + index] = button
            }}
            type="button"
            tabIndex={offset + index === first ? 0 : -1}
            data-autofocus={offset + index === first || undefined}
            aria-label={`${swatch.name} (${swatch.hex})`}
            aria-pressed={swatch.hex === hex}
            title={`${swatch.name} · ${swatch.hex}`}
            onClick={() => onChange(swatch.hex)}
            onKeyDown={(event) => handleSwatchGridKeyDown(event, offset + index)}
            style={{ background: swatch.hex, color: getContrastingTextColor(swatch.hex) }}
            className="inset-ring inset-ring-strong/10 grid size-5 place-items-center rounded-sm ring-accent ring-offset-surface transition-[scale] hover:scale-110 aria-pressed:ring-2 aria-pressed:ring-offset-[1.5px]"
          >
            {swatch.hex === hex && <Check className="size-3 stroke-3" />}
          </button>
        ))}
      </fieldset>
    </div>
  )
  return (
    <div className="grid grid-cols-1 gap-3">
      <header className="flex items-baseline gap-2">
        <Truncate className="flex-1 font-semibold">{label}</Truncate>
        <span className="font-mono text-muted text-xs">{hex}</span>
      </header>
      {drawGrid('Active App Theme', 'Active App Theme swatches', ofTheme, 0)}
      {drawGrid('Swatches', 'Curated BI swatches', COLOR_PICKER_SWATCHES, GRID_COLUMNS)}
      <footer className="flex items-center gap-1.5 border-line border-t pt-3">
        <label
          title="Open system color picker"
          style={{ background: hex, color: getContrastingTextColor(hex) }}
          className="relative grid size-6 shrink-0 place-items-center rounded-md outline-accent outline-offset-1 has-focus-visible:outline-2"
        >
          <Pipette />
          <input
            type="color"
            aria-label="System color picker"
            value={hex.toLowerCase()}
            onChange={(event) => onChange(colorToHex(event.target.value))}
            className="absolute inset-0 size-full opacity-0"
          />
        </label>
        <HexField hex={hex} onChange={onChange} />
        <Button
          size="small"
          disabled={!isOverridden}
          title={isOverridden ? 'Reset to default color' : 'Using default color'}
          onClick={() => {
            // Resetting disables this button, and a disabled button loses the focus.
            buttons.current[0]?.focus()
            onReset()
          }}
        >
          Reset
        </Button>
      </footer>
    </div>
  )
}

/** One colour with its name; a press opens the picker. */
export const ColorSwatchRow = (props: ColorProps) => {
  const { label, isOverridden, onReset } = props
  // The square on the row and the popover both work from this one value.
  const hex = colorToHex(props.color)
  return (
    <div className="group/swatch -mx-1 flex items-center">
      <Popover
        label="Choose color"
        side="left"
        className="w-59 p-3"
        trigger={
          <button
            type="button"
            aria-label={`Choose color for ${label}`}
            className="flex h-7 min-w-0 flex-1 items-center gap-2 rounded-md px-1 text-left text-secondary text-sm -outline-offset-2 transition-colors hover:bg-hover hover:text-strong aria-expanded:bg-pick aria-expanded:text-accent"
          >
            <span
              style={{ background: hex }}
              className="inset-ring inset-ring-strong/10 size-4 shrink-0 rounded-sm"
            />
            <Truncate>{label}</Truncate>
          </button>
        }
      >
        <ColorPickerPopover {...props} color={hex} />
      </Popover>
      {isOverridden && (
        <IconButton
          icon={RotateCcw}
          size="small"
          label={`Reset ${label} to default`}
          onClick={onReset}
          className="opacity-55 focus-visible:opacity-100 group-hover/swatch:opacity-100"
        />
      )}
    </div>
  )
}
