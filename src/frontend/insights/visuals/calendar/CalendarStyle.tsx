/*
 * Builds the style panel of the calendar. Each row shows a value from the normalized config and
 * reports a change as a partial config holding just the members that changed. The years on offer
 * aren't part of the settings: they come from the report that the drawn calendar sends, so the
 * year row stays away until there are some.
 */
import { useMemo } from 'react'
import { bindTo } from '@/frontend/insights/bindTo'
import { CALENDAR_COLOR_RAMPS, resolveCalendarRamp } from '@/frontend/insights/charts/colors/calendarColors'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { ColorScaleRow } from '@/frontend/insights/style/ColorScaleRow'
import { NumberFormatRow } from '@/frontend/insights/style/EncodingRows'
import { SegmentedRow, SelectRow, StyleGroup, ToggleRow } from '@/frontend/insights/style/StyleRows'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'

const SWITCHES = [
  ['showSummaryStats', 'Summary Stats'],
  ['showMonthLabels', 'Month Labels'],
  ['showWeekdayLabels', 'Weekday Labels'],
  ['showLegend', 'Interactive Legend'],
] as const

/**
 * Each ramp is resolved against the current theme, so its swatches match what the calendar draws;
 * the colour of empty days comes first, then the levels. The panel calls this hook within its JSX,
 * so that row must not be put behind a condition, which would upset the order of hooks.
 */
const useRamps = () => {
  const theme = useChartTheme()
  return useMemo(
    () =>
      CALENDAR_COLOR_RAMPS.map((ramp) => {
        const { empty, levels } = resolveCalendarRamp(ramp.id, theme)
        const label = ramp.id === 'emerald' ? `${ramp.label} (Classic)` : ramp.label
        return { ...ramp, label, colors: [empty, ...levels] }
      }),
    [theme],
  )
}

export const CalendarStyle = (props: StyleProps) => {
  const config = normalizeCalendarConfig(props.settings.calendarConfig)
  const { calendarAvailableYears: years = [] } = props.report
  // Falls back to the first available year, and to undefined while none are reported. With years
  // 2024 and 2023 and none chosen, switching to a single year sends 2024 along with the mode, so
  // that the setting agrees with the year row. Other modes leave the stored year as it is.
  const { selectedYear = years[0] } = config
  const update = (calendarConfig: Partial<CalendarConfig>) => props.onChange({ calendarConfig })
  const bind = bindTo(config, update)
  return (
    <>
      <StyleGroup title="Appearance">
        <SegmentedRow
          label="Cell Shape"
          choices={[
            ['rounded', 'Rounded Sq'],
            ['circle', 'Circle Dot'],
          ]}
          {...bind('cellShape')}
        />
        <ColorScaleRow
          caption="Color Ramp"
          name="Color ramp"
          shape={config.cellShape}
          scales={useRamps()}
          {...bind('colorRamp')}
        />
        <SegmentedRow
          label="Scale Method"
          choices={[
            ['quantile', 'Quantile'],
            ['linear', 'Linear'],
          ]}
          {...bind('scaleMethod')}
        />
      </StyleGroup>
      <SelectRow
        label="Range Mode"
        choices={[
          ['rolling_12m', 'Last 12 Months'],
          ['year', 'Single Year'],
          ['all_years', 'All Years (Stacked)'],
        ]}
        value={config.rangeMode}
        onChange={(rangeMode) => update({ rangeMode, ...(rangeMode === 'year' && { selectedYear }) })}
      />
      {config.rangeMode === 'year' && years.length > 0 && (
        <SelectRow
          label="Year"
          choices={years.map((year) => [String(year), String(year)] as const)}
          value={String(selectedYear)}
          onChange={(year) => update({ selectedYear: Number(year) })}
        />
      )}
      <SegmentedRow
        label="Week Start"
        choices={[
          ['sunday', 'Sunday'],
          ['monday', 'Monday'],
        ]}
        {...bind('weekStart')}
      />
      {SWITCHES.map(([member, label]) => (
        <ToggleRow key={member} label={label} {...bind(member)} />
      ))}
      <NumberFormatRow {...props} />
    </>
  )
}
