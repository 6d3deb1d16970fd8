/*
 * Draws the colour controls of a chart's style settings: the palette, the main colour and a colour
 * for each item. They read the colour config of the encoding and write through
 * patchEncodingColorConfig, which merges a change into that config and prunes it before onChange.
 * The frame's reset takes another way and drops the whole config. No colour is kept here; the only
 * local state is the filter text of the item list.
 */
import { type ReactNode, useMemo, useState } from 'react'
import { CATEGORICAL_PALETTES } from '@/frontend/insights/charts/colors/categoricalPalettes'
import { hasCustomEncodingColors, pruneColorConfig } from '@/frontend/insights/charts/colors/pruneColors'
import {
  findPinnedLabel,
  pinnedColor,
  resolveChartPalette,
  resolveItemColor,
  resolvePrimaryColor,
} from '@/frontend/insights/charts/colors/resolveChartColors'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { SearchField } from '@/frontend/ui/SearchField'
import { normalizeHexColor } from '@/shared/appearance/color'
import type { ChartColorConfig } from '@/shared/insights/colorConfig'
import { ColorSwatchRow } from './ColorPicker'
import { ColorScaleRow } from './ColorScaleRow'
import { StyleGroup } from './StyleRows'

/** Stores only the settings that differ from the defaults. */
export const patchEncodingColorConfig = ({ settings, onChange }: StyleProps, patch: ChartColorConfig): void =>
  onChange({ encoding: { colorConfig: pruneColorConfig({ ...settings.encoding.colorConfig, ...patch }) } })

interface ColorBlockProps extends StyleProps {
  /** It has a single colour to reset. */
  isSingle?: boolean
  /** The map has custom colours too, which "Reset all" clears as well. */
  hasMapColors?: boolean
  children: ReactNode
}

export const ColorBlock = ({ settings, onChange, isSingle, hasMapColors, children }: ColorBlockProps) => {
  // The key is present with the value undefined. A patch that left it out would not mention the
  // colours at all.
  const cleared = { colorConfig: undefined }
  // Without hasMapColors the spread adds nothing, so mapConfig stays out of the patch.
  const handleResetAllColors = () =>
    onChange({ encoding: cleared, ...(hasMapColors && { mapConfig: cleared }) })
  // Custom colours on the map alone are enough to offer the reset.
  const isCustom = hasMapColors || hasCustomEncodingColors(settings.encoding.colorConfig)
  return (
    <StyleGroup
      title="Colors"
      action={
        isCustom && (
          <Button variant="muted" size="small" onClick={handleResetAllColors}>
            {isSingle ? 'Reset' : 'Reset all'}
          </Button>
        )
      }
    >
      {children}
    </StyleGroup>
  )
}

export const PaletteDropdown = (props: StyleProps) => {
  // Without a stored paletteId the dropdown shows the first palette, as ColorScaleRow does for an
  // unknown value.
  const { colorConfig } = props.settings.encoding
  const theme = useChartTheme()
  // Each palette is resolved with the current config and only its id swapped, so a preview takes
  // the theme and the other colour settings into account. It shows the first five colours at most.
  const palettes = useMemo(
    () =>
      CATEGORICAL_PALETTES.map((palette) => ({
        ...palette,
        colors: resolveChartPalette(theme, { ...colorConfig, paletteId: palette.id }).slice(0, 5),
      })),
    [theme, colorConfig],
  )
  return (
    <ColorScaleRow
      caption="Palette"
      name="Color palette"
      shape="circle"
      scales={palettes}
      value={colorConfig?.paletteId}
      onChange={(paletteId) => patchEncodingColorConfig(props, { paletteId })}
    />
  )
}

/**
 * The row shows the colour that is in effect, wherever it comes from, but counts as overridden
 * only if the config holds a valid hex code. Reset passes primaryColor as undefined so that the
 * merge overwrites the stored one.
 */
export const MainColorRow = ({ label, ...props }: StyleProps & { label: string }) => {
  const { colorConfig } = props.settings.encoding
  return (
    <ColorSwatchRow
      label={label}
      color={resolvePrimaryColor(useChartTheme(), colorConfig)}
      isOverridden={normalizeHexColor(colorConfig?.primaryColor) !== undefined}
      onChange={(primaryColor) => patchEncodingColorConfig(props, { primaryColor })}
      onReset={() => patchEncodingColorConfig(props, { primaryColor: undefined })}
    />
  )
}

/**
 * A list of eight is shown whole and has no button; one of nine starts collapsed, with its first
 * eight.
 */
const MAX_COLLAPSED_COLOR_ITEMS = 8
/** Nobody scrolls through more; the filter finds the others. */
const MAX_LISTED_COLOR_ITEMS = 200

interface ColorItemSwatchListProps extends StyleProps {
  title: string
  /**
   * Lets the first item take the main colour, so its reset has to clear that colour too.
   */
  usePrimaryForFirst?: boolean
}

/** A colour for each series, category, slice or card. Items with one label share theirs. */
export const ColorItemSwatchList = ({ title, usePrimaryForFirst, ...props }: ColorItemSwatchListProps) => {
  const { colorConfig = {} } = props.settings.encoding
  // The report names the items and may bring the config they were drawn with; failing that, the
  // stored one is used. Colours are shown from drawn, but edits start from colorConfig, so nothing
  // that only the report holds gets saved with them.
  const { colorNames: items = [], colorConfig: drawn = colorConfig } = props.report
  const theme = useChartTheme()
  /** Undefined while the list is collapsed. */
  const [filter, setFilter] = useState<string>()
  const isLong = items.length > MAX_COLLAPSED_COLOR_ITEMS
  // Undefined means collapsed. An empty string means expanded with all items, since each label
  // includes it. If the list shrinks to eight or fewer, a filter that is still held no longer
  // counts.
  const wanted = isLong ? filter?.trim().toLowerCase() : undefined
  // The entries keep each label's index in the full list. With A, B and C, the filter "c" gives
  // [2, 'C'], so C is still resolved as the third item and keeps its colour while the others are
  // hidden.
  const matches = useMemo(
    () =>
      wanted === undefined
        ? [...items.slice(0, MAX_COLLAPSED_COLOR_ITEMS).entries()]
        : [...items.entries()].filter(([, label]) => label.toLowerCase().includes(wanted)),
    [items, wanted],
  )

  const drawItem = ([index, label]: [number, string]) => {
    // With a valid main colour set, the first item counts as overridden even if it has no pinned
    // colour of its own.
    const isMain =
      usePrimaryForFirst && index === 0 && normalizeHexColor(colorConfig.primaryColor) !== undefined
    // Takes this item's pin out of the stored colours, under the key that findPinnedLabel finds or
    // else the label itself. Both handlers below start from others: a change adds one entry under
    // the current label and leaves no second one under an old key, and a reset leaves none.
    const { [findPinnedLabel(label, colorConfig) ?? label]: _, ...others } = colorConfig.seriesColors ?? {}
    return (
      <ColorSwatchRow
        key={index}
        label={label}
        color={resolveItemColor(label, index, theme, drawn, { usePrimaryForFirst })}
        isOverridden={isMain || pinnedColor(label, colorConfig) !== undefined}
        onChange={(hex) => patchEncodingColorConfig(props, { seriesColors: { ...others, [label]: hex } })}
        onReset={() =>
          patchEncodingColorConfig(props, {
            seriesColors: others,
            ...(isMain && { primaryColor: undefined }),
          })
        }
      />
    )
  }
  return (
    <fieldset aria-label={title} className="flex min-w-0 flex-col gap-1 py-1.5">
      <span className="font-medium text-secondary text-sm">{title}</span>
      {items.length === 0 && (
        <p className="rounded-md border border-hairline border-dashed p-2 text-center text-muted text-xs">
          Add data fields to customize item colors
        </p>
      )}
      {isLong && filter !== undefined && (
        <SearchField
          size="small"
          label={`Filter ${title}`}
          placeholder="Filter items…"
          clearLabel="Clear filter"
          value={filter}
          onChange={setFilter}
        />
      )}
      <div
        className={cx('-mx-1 px-1 text-muted text-xs', wanted !== undefined && 'max-h-50 overflow-y-auto')}
      >
        {matches.slice(0, MAX_LISTED_COLOR_ITEMS).map(drawItem)}
        {items.length > 0 && matches.length === 0 && <p className="py-1">No matching items</p>}
        {matches.length > MAX_LISTED_COLOR_ITEMS && (
          <p className="py-1">
            {(matches.length - MAX_LISTED_COLOR_ITEMS).toLocaleString()} more: filter to find them
          </p>
        )}
      </div>
      {isLong && (
        <Button variant="soft" size="small" onClick={() => setFilter(filter === undefined ? '' : undefined)}>
          {filter === undefined ? `Show all (${items.length})` : 'Show less'}
        </Button>
      )}
    </fieldset>
  )
}
