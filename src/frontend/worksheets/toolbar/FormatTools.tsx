/*
 * Shows the format of the active cell as pressed buttons, menu marks and icons, and sends changes
 * for the selection to the formatting actions. The option tables hold labels, icons and the values
 * to apply, and the component turns them into buttons and radio entries. No format is kept here: a
 * click goes to an action with the worksheet's id, and the new look comes back through the scene.
 * The icons that are drawn from text or colour are made once, when the module loads.
 */
import { Bold, Calendar, PaintBucket, TextAlignCenter, TextAlignEnd, TextAlignStart } from 'lucide-react'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import type { Icon } from '@/frontend/ui/icon'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { shortcutText } from '@/frontend/ui/shortcut'
import { ToolbarDivider, ToolbarGroup } from '@/frontend/ui/Toolbar'
import {
  applyFormatToSelection,
  presetPatch,
  stepSelectionDecimals,
  toggleBold,
} from '@/frontend/worksheets/actions/formatting'
import { activeCell } from '@/frontend/worksheets/actions/scene'
import { useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import {
  CELL_ALIGNS,
  type CellAlign,
  type CellFormat,
  type FillToken,
  type NumberFormat,
} from '@/shared/worksheets/cellFormat'

/**
 * The samples are fixed texts shown beside the labels, not the active cell's value. The menu's
 * button is pressed for the two date presets alone, so choosing "Whole Number" marks its entry but
 * leaves the button unpressed.
 */
const DATE_FORMAT_OPTIONS: readonly { preset: NumberFormat; label: string; sample: string }[] = [
  { preset: 'date_short', label: 'ISO Date', sample: '2026-11-27' },
  { preset: 'date_medium', label: 'Readable Date', sample: 'Nov 27, 2026' },
  { preset: 'general', label: 'General', sample: 'Auto' },
  { preset: 'integer', label: 'Whole Number', sample: '1,234' },
  { preset: 'text', label: 'Plain Text', sample: 'ABC' },
]

/**
 * Returns a component, so it is called at module level. Called during a render it would give a new
 * component type each time, and React would mount the icon anew.
 */
const swatch =
  (look: string): Icon =>
  () => <span className={cx('size-3.5 rounded-sm border', look)} />

/**
 * "No Fill" is an entry like the others, so the radio mark has a place when the active cell has no
 * fill. The array's order is the order in the menu.
 */
const SOFT_FILL_OPTIONS: readonly { token: FillToken; label: string; icon: Icon }[] = [
  { token: 'none', label: 'No Fill', icon: swatch('border-edge bg-surface') },
  { token: 'subtle', label: 'Subtle', icon: swatch('border-edge bg-subtle') },
  { token: 'accent-soft', label: 'Warm Soft', icon: swatch('border-warm bg-warm-soft') },
  { token: 'mint', label: 'Mint', icon: swatch('border-mint-fg bg-mint') },
  { token: 'sky', label: 'Sky', icon: swatch('border-sky-fg bg-sky') },
  { token: 'amber', label: 'Amber', icon: swatch('border-amber-fg bg-amber') },
  { token: 'rose', label: 'Rose', icon: swatch('border-rose-fg bg-rose') },
]

/**
 * The Record type makes the compiler ask for an entry when an alignment is added. The menu takes
 * its order from CELL_ALIGNS, and its button looks up its icon here.
 */
const ALIGN_OPTIONS: Record<CellAlign, { label: string; icon: Icon }> = {
  left: { label: 'Align Left', icon: TextAlignStart },
  center: { label: 'Align Center', icon: TextAlignCenter },
  right: { label: 'Align Right', icon: TextAlignEnd },
}

/** An icon made of text, which isn't part of the button's name. */
const glyph =
  (text: string, look: string): Icon =>
  () => <span data-glyph={text} className={cx('font-medium before:content-[attr(data-glyph)]', look)} />

/**
 * Apart from the preset, the fields are spread onto IconButton, so they must be named as its
 * props. The const assertion keeps the presets as literals, which the comparison and the patch
 * rely on.
 */
const PRESET_SWITCHES = [
  {
    preset: 'currency',
    icon: glyph('$', 'text-lg'),
    label: 'Format as Currency',
    tooltip: 'Currency ($#,##0.00)',
  },
  { preset: 'percent', icon: glyph('%', 'text-lg'), label: 'Format as Percent', tooltip: 'Percent (0.0%)' },
  {
    preset: 'number',
    icon: glyph(',', '-mt-2 text-xl'),
    label: 'Format with Thousands Separator',
    tooltip: 'Thousands separator (#,##0.00)',
  },
] as const

const FewerDecimals = glyph('.0←', 'text-xs tracking-tighter')
const MoreDecimals = glyph('.0→', 'text-xs tracking-tighter')

/** They show the format of the active cell, and change that of the selection. */
export const FormatTools = () => {
  const { id } = useWorksheet()
  // The defaults serve both a cell without a format and a format that leaves fields out: { bold:
  // true } reads as general, bold, left and no fill. They are filled in after the selector, which
  // hands out the cell's own format object and not a new one per call.
  const {
    numberFormat = 'general',
    bold = false,
    align = 'left',
    fillToken = 'none',
  } = useScene((scene) => activeCell(scene)?.format) ?? {}
  // The part that the entries of the three menus share. It is spread after the label and icon, and
  // the literal kind makes the entry a radio one for the menu's type.
  const choice = (checked: boolean, patch: CellFormat) => ({
    kind: 'radio' as const,
    checked,
    onSelect: () => applyFormatToSelection(id, patch),
  })
  // A pressed preset switches itself off. With a percent cell active, a click on % sends the
  // percent patch with its numberFormat replaced by 'general'; the order matters, since the later
  // field wins over the spread one.
  return (
    <>
      <ToolbarGroup>
        {PRESET_SWITCHES.map(({ preset, ...button }) => (
          <IconButton
            key={preset}
            {...button}
            pressed={numberFormat === preset}
            onClick={() =>
              applyFormatToSelection(id, {
                ...presetPatch(preset),
                numberFormat: numberFormat === preset ? 'general' : preset,
              })
            }
          />
        ))}
        <IconButton
          icon={FewerDecimals}
          label="Decrease decimals"
          tooltip="Decrease decimal places"
          onClick={() => stepSelectionDecimals(id, -1)}
        />
        <IconButton
          icon={MoreDecimals}
          label="Increase decimals"
          tooltip="Increase decimal places"
          onClick={() => stepSelectionDecimals(id, 1)}
        />
        <Menu
          trigger={
            <IconButton
              icon={Calendar}
              label="Date and number formats"
              tooltip="Date & number formats"
              menu
              pressed={numberFormat === 'date_short' || numberFormat === 'date_medium'}
            />
          }
          entries={DATE_FORMAT_OPTIONS.map(({ preset, label, sample }) => ({
            label,
            tag: sample,
            ...choice(preset === numberFormat, { numberFormat: preset }),
          }))}
        />
      </ToolbarGroup>
      <ToolbarDivider />
      <ToolbarGroup>
        <IconButton
          icon={Bold}
          label="Toggle Bold"
          tooltip={`Bold (${shortcutText('CmdOrCtrl+B')})`}
          pressed={bold}
          onClick={() => toggleBold(id)}
        />
        <Menu
          trigger={
            <IconButton
              icon={ALIGN_OPTIONS[align].icon}
              label="Cell alignment"
              tooltip="Horizontal alignment"
              menu
            />
          }
          entries={CELL_ALIGNS.map((option) => ({
            ...ALIGN_OPTIONS[option],
            ...choice(option === align, { align: option }),
          }))}
        />
        <Menu
          trigger={
            <IconButton
              icon={PaintBucket}
              label="Cell fill color"
              tooltip="Soft semantic cell fill"
              menu
              pressed={fillToken !== 'none'}
            />
          }
          entries={[
            { kind: 'heading', label: 'Soft Cell Fill' },
            ...SOFT_FILL_OPTIONS.map(({ token, ...row }) => ({
              ...row,
              ...choice(token === fillToken, { fillToken: token }),
            })),
          ]}
        />
      </ToolbarGroup>
    </>
  )
}
