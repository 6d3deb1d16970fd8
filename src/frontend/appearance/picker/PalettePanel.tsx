/*
 * Shows the palettes, the brand kit row and the app icon switch, and applies each choice to the
 * stores at once. The default chip and the palette cards share usePaletteButton, which works out
 * the pressed state from the theme store and the brand kit store together. Their styles hang on
 * aria-pressed, so what is announced and what is seen can't drift apart. The panel keeps no state
 * of its own.
 */
import { Check, Paintbrush } from 'lucide-react'
import { BrandMark } from '@/frontend/appearance/BrandMark'
import { selectActiveBrandKit, useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import type { ThemePalette } from '@/frontend/appearance/colors/derivePalette'
import { AURELIN_PALETTES, DEFAULT_PALETTE, PALETTES } from '@/frontend/appearance/palettes'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { CheckBadge } from '@/frontend/ui/CheckBadge'
import { cx } from '@/frontend/ui/cx'
import { Select } from '@/frontend/ui/overlay/Select'
import { Pill } from '@/frontend/ui/Pill'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Truncate } from '@/frontend/ui/Truncate'
import type { AppIconVariant } from '@/shared/app/iconVariant'

/**
 * Builds one segment; 'Gold' gets the hint 'Gold app icon'. The icon is a component that closes
 * over its variant.
 */
const iconOption = (value: AppIconVariant, label: string) => ({
  value,
  label,
  hint: `${label} app icon`,
  icon: () => <BrandMark variant={value} size={16} />,
})

/**
 * Built once, outside the component, so that the icon components keep their identity; made anew on
 * each render, they would be remounted each time.
 */
const APP_ICON_OPTIONS = [
  iconOption('default', 'Classic'),
  iconOption('aurelin-gold', 'Gold'),
  iconOption('aurelin-noir', 'Noir'),
]

export const PalettePanel = () => {
  // This is the variant in effect, read under a different name from the setter's, so the switch
  // shows what the store resolves to.
  const iconVariant = useThemeStore((state) => state.effectiveIconVariant)
  return (
    <>
      <div className="min-h-0 overflow-y-auto overscroll-contain px-4 py-3">
        <div className="mb-2.5 flex items-center justify-between">
          <div>
            <Caption>Entire App</Caption>
            <h2 className="font-semibold text-lg tracking-tight">Color Palette</h2>
          </div>
          <DefaultChip />
        </div>
        <PaletteGrid palettes={PALETTES} />
        <div className="mt-3.5 mb-2 border-line border-t pt-3">
          <Caption as="h3">Aurelin Exclusive</Caption>
        </div>
        <PaletteGrid palettes={AURELIN_PALETTES} />
        <BrandKitRow />
      </div>
      <footer className="flex items-center justify-between gap-2 border-line border-t bg-subtle px-4 py-2.5">
        <Caption>App Icon</Caption>
        <SegmentedControl
          aria-label="Application icon style"
          options={APP_ICON_OPTIONS}
          value={iconVariant}
          onChange={useThemeStore.getState().setIconVariant}
        />
      </footer>
    </>
  )
}

/** An active brand kit covers every palette: none is marked then, and choosing one switches the kit off. */
const usePaletteButton = ({ id }: ThemePalette) => {
  // Reduced to a boolean, so a change from one active kit to another makes no difference to the
  // button.
  const hasBrandKit = useBrandKitStore((state) => selectActiveBrandKit(state) !== null)
  // Compares inside the selector: when the palette changes, only the old and the new button get a
  // different answer.
  const isChosen = useThemeStore((state) => state.paletteId === id)
  return {
    type: 'button',
    'aria-pressed': isChosen && !hasBrandKit,
    // Works on a palette that is already chosen but covered by a kit too: it isn't marked as
    // pressed, and a click brings it back by removing the kit.
    onClick: () => {
      // Without this the kit would go on covering the palette picked below.
      useBrandKitStore.getState().setActiveProfileId(null)
      const { resetToDefault, setPalette } = useThemeStore.getState()
      // The default has an action of its own in the store, so its id isn't passed to setPalette
      // here.
      if (id === DEFAULT_PALETTE.id) resetToDefault()
      else setPalette(id)
    },
  } as const
}

/**
 * Common to the chip and the cards. The hover border is limited to buttons that aren't pressed, so
 * it doesn't override the accent border.
 */
const choice =
  'border bg-subtle transition-colors hover:not-aria-pressed:border-edge aria-pressed:border-accent aria-pressed:bg-pick aria-pressed:ring-1 aria-pressed:ring-accent'

/**
 * Draws the colours as equal strips. Each colour is also its strip's key, so those of one palette
 * must differ from one another.
 */
const Swatches = ({ palette, className }: { palette: ThemePalette; className: string }) => (
  <span
    className={cx('flex overflow-hidden rounded-full outline outline-strong/15 -outline-offset-1', className)}
  >
    {palette.swatches.map((color) => (
      <span key={color} className="flex-1" style={{ backgroundColor: color }} />
    ))}
  </span>
)

/**
 * Stands apart from the grids, which are given only the other palettes, and goes through the same
 * hook as the cards.
 */
const DefaultChip = () => {
  const button = usePaletteButton(DEFAULT_PALETTE)
  return (
    <button
      {...button}
      className={cx(
        choice,
        'flex h-7 items-center gap-2 rounded-full border-hairline pr-3 pl-2 font-medium text-secondary text-sm aria-pressed:text-accent',
      )}
    >
      <Swatches palette={DEFAULT_PALETTE} className="h-3 w-10" />
      Default
      {button['aria-pressed'] && <Check className="-mx-0.5 size-3.5" />}
    </button>
  )
}

const PaletteGrid = ({ palettes }: { palettes: readonly ThemePalette[] }) => (
  <div className="grid grid-cols-3 gap-2">
    {palettes.map((palette) => (
      <PaletteCard key={palette.id} palette={palette} />
    ))}
  </div>
)

/**
 * A component per palette, because the hook must be called once for each button and can't be
 * called inside the grid's loop.
 */
const PaletteCard = ({ palette }: { palette: ThemePalette }) => {
  const button = usePaletteButton(palette)
  return (
    <button
      {...button}
      className={cx(choice, 'min-w-0 rounded-lg border-line px-2.5 pt-2.5 pb-1.5 text-left')}
    >
      <Swatches palette={palette} className="h-4.5" />
      <span className="mt-1.5 flex h-5 items-center justify-between gap-1">
        <Truncate className="font-medium text-sm">{palette.name}</Truncate>
        {button['aria-pressed'] && <CheckBadge />}
      </span>
    </button>
  )
}

/**
 * Offers a select once there are profiles, and a plain 'None' pill before that. The studio button
 * is there in both cases, so a first kit can be made.
 */
const BrandKitRow = () => {
  const profiles = useBrandKitStore((state) => state.profiles)
  // Null when no kit is active, in which case the select falls back to its 'None' entry.
  const active = useBrandKitStore(selectActiveBrandKit)
  const { setActiveProfileId, openStudioModal } = useBrandKitStore.getState()
  // Closes the theme popover before it opens the studio, so the two aren't open together.
  const openStudio = () => {
    useWorkbenchStore.getState().setThemePopoverOpen(false)
    openStudioModal()
  }
  return (
    <div className="mt-3.5 flex items-center gap-2 border-line border-t pt-3">
      <Paintbrush className="text-accent" />
      <Caption className="mr-auto">Brand Kit</Caption>
      {profiles.length > 0 ? (
        <Select
          label="Active Brand Kit"
          options={[
            { value: '', label: 'None' },
            ...profiles.map(({ id, name }) => ({ value: id, label: name })),
          ]}
          value={active?.id ?? ''}
          onChange={setActiveProfileId}
          className="w-48"
        />
      ) : (
        <Pill className="text-secondary">None</Pill>
      )}
      <Button onClick={openStudio}>Brand Kit Studio…</Button>
    </div>
  )
}
