/*
 * Renders the style settings of a chart. The visual type is mapped to a family, and the family
 * decides which rows appear; the colour rows also depend on how many series the encoding makes.
 * These components keep no state: they read the settings from their props and send back only the
 * part that changes.
 */
import { bindTo } from '@/frontend/insights/bindTo'
import {
  ColorBlock,
  ColorItemSwatchList,
  MainColorRow,
  PaletteDropdown,
  patchEncodingColorConfig,
} from '@/frontend/insights/style/ColorSettings'
import { withTopCount } from '@/frontend/insights/style/categorySort'
import { NumberFormatRow, SortOrderRow } from '@/frontend/insights/style/EncodingRows'
import { SegmentedRow, SelectRow, ToggleRow } from '@/frontend/insights/style/StyleRows'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import type { VisualType } from '@/shared/insights/visualType'

type Family = 'bars' | 'lines' | 'slices' | 'points'

/**
 * Types without an entry, such as `bar` and `stacked_bar`, become `bars` in `ChartStyle`.
 */
const FAMILIES: Partial<Record<VisualType, Family>> = {
  line: 'lines',
  area: 'lines',
  pie: 'slices',
  donut: 'slices',
  scatter: 'points',
}

/**
 * Bars have no entry because their label depends on the palette. `ChartColors` takes a missing
 * entry as the sign to render `BarColors`.
 */
const MAIN_COLORS: Partial<Record<VisualType, string>> = {
  line: 'Line Color',
  area: 'Area Color',
  scatter: 'Point Color',
}

/**
 * The values are text because they share a list with `'all'`; they are turned back into numbers on
 * change.
 */
const TOP_COUNTS = [5, 8, 10, 15, 20].map((count) => [String(count), `Top ${count} + Other`] as const)

const BarColors = (props: StyleProps) => {
  const { visualType, encoding } = props.settings
  const { paletteId, colorByCategory = false } = encoding.colorConfig ?? {}
  // With this palette the base colour stays on offer even while bars are coloured by category, so
  // both controls can be visible at once.
  const isMonochrome = paletteId === 'monochrome'
  const offersCategories = visualType !== 'stacked_bar'
  // A stored `colorByCategory` has no effect on these rows for `stacked_bar`, where the switch is
  // not offered either.
  const isByCategory = offersCategories && colorByCategory
  return (
    <>
      {(isMonochrome || !isByCategory) && (
        <MainColorRow {...props} label={isMonochrome ? 'Base Color' : 'Bar Color'} />
      )}
      {offersCategories && (
        <ToggleRow
          label="Color by category"
          value={colorByCategory}
          onChange={(colorByCategory) => patchEncodingColorConfig(props, { colorByCategory })}
        />
      )}
      {isByCategory && <ColorItemSwatchList {...props} title="Category Colors" />}
    </>
  )
}

const ChartColors = ({ family, ...props }: StyleProps & { family: Family }) => {
  const { visualType, encoding } = props.settings
  const { color, y, colorConfig } = encoding
  // Slices and charts with a colour field count as several series. Points are otherwise one series
  // however many measures there are, while bars and lines may have one measure at most: a line
  // with two gets the list of series colours.
  const isOneSeries = family !== 'slices' && !color && (family === 'points' || y.length <= 1)
  // Even with a main colour, the block counts as single only while no palette is chosen.
  const mainColor = isOneSeries ? MAIN_COLORS[visualType] : undefined
  return (
    <ColorBlock {...props} isSingle={mainColor !== undefined && !colorConfig?.paletteId}>
      <PaletteDropdown {...props} />
      {isOneSeries && (mainColor ? <MainColorRow {...props} label={mainColor} /> : <BarColors {...props} />)}
      {!isOneSeries && (
        <ColorItemSwatchList
          {...props}
          title={family === 'slices' ? 'Slice Colors' : 'Series / Legend Colors'}
        />
      )}
    </ColorBlock>
  )
}

export const ChartStyle = (props: StyleProps) => {
  const { visualType, encoding } = props.settings
  // These defaults are what the switches show for an encoding that does not have the settings yet:
  // the legend is on, the other two are off.
  const { sortBy, stackMode, smoothLine = false, showLegend = true, showDataLabels = false } = encoding
  const family = FAMILIES[visualType] ?? 'bars'
  const bind = bindTo({ smoothLine, showLegend, showDataLabels }, (patch) =>
    props.onChange({ encoding: patch }),
  )
  // In "Top Categories", picking `'all'` makes `Number` return NaN, which `|| undefined` turns
  // into no limit, while `'10'` becomes 10. The way back is the same: a missing `topN` is shown as
  // `'all'`.
  return (
    <>
      <ChartColors {...props} family={family} />
      {family === 'bars' && (
        <SegmentedRow
          label="Bar Mode"
          choices={[
            ['grouped', 'Grouped'],
            ['stacked', 'Stacked'],
            ['percent', '100%'],
          ]}
          value={stackMode ?? (visualType === 'stacked_bar' ? 'stacked' : 'grouped')}
          onChange={(stackMode) =>
            // The type `stacked_bar` always stacks, so "grouped" needs the type `bar`.
            props.onChange({
              encoding: { stackMode },
              ...(visualType === 'stacked_bar' && stackMode === 'grouped' && { visualType: 'bar' }),
            })
          }
        />
      )}
      {(family === 'bars' || family === 'lines') && <SortOrderRow {...props} />}
      {family !== 'points' && (
        <SelectRow<string>
          label="Top Categories"
          choices={[
            ['all', family === 'slices' ? 'Default (Top 8 + Other)' : 'All Categories'],
            ...TOP_COUNTS,
          ]}
          value={String(sortBy?.topN || 'all')}
          onChange={(count) =>
            props.onChange({ encoding: { sortBy: withTopCount(sortBy, Number(count) || undefined) } })
          }
        />
      )}
      <NumberFormatRow {...props} />
      {family === 'lines' && <ToggleRow label="Smooth Curve" {...bind('smoothLine')} />}
      <ToggleRow label="Show Legend" {...bind('showLegend')} />
      <ToggleRow label="Data Labels" {...bind('showDataLabels')} />
    </>
  )
}
