/*
 * Turns filtered rows into a calendar model and hands it, with ramp, selection and handlers, to
 * one of three views as a single scene: the empty state without a date field, the small calendar
 * in a small tile, otherwise the full layout. Settings come in through the normalized config and
 * go back through `onChange`. Chosen days aren't kept here but read from this tile's own cross
 * filter, so a click goes out to the dashboard and comes back as a prop. Pin, hover and extent are
 * local state, which outlives a switch between views.
 */
import { useImperativeHandle, useMemo, useRef, useState } from 'react'
import { resolveCalendarRamp } from '@/frontend/insights/charts/colors/calendarColors'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { OWN_MOTION, useEntrance } from '@/frontend/insights/motion/entrance'
import { rasterizeSvgToPngDataUrl } from '@/frontend/insights/visuals/rasterizeSvg'
import { useDataEncoding } from '@/frontend/insights/visuals/useDataEncoding'
import { useReport } from '@/frontend/insights/visuals/useReport'
import { useSizeTier } from '@/frontend/insights/visuals/useSizeTier'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import { buildCalendarHeatmapData } from '@/shared/insights/engine/calendar/buildCalendarHeatmapData'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { CalendarEmptyState } from './CalendarEmptyState'
import { CalendarLayout } from './CalendarLayout'
import type { CalendarScene } from './calendarScene'
import { type CalendarChoice, chooseDay, chooseMonth, hasSelection, readSelection } from './calendarSelection'
import { buildCalendarSvgMarkup } from './export/calendarSvg'
import { buildCalendarFlatExportDataset, buildCalendarSummaryTable } from './export/calendarTables'
import { Legend } from './Legend'
import { describePeriodChoice, type Period } from './PeriodControl'
import { SmallCalendar } from './SmallCalendar'

const TIER_LIMITS = { medium: 360, wide: 600 }

/** When things happened: a measure for each day, in grids of weeks. On a dashboard its days filter the other tiles. */
export const CalendarHeatmapVisual = (props: VisualProps) => {
  const { settings, rows, filters, compactTile, crossFiltering, editing } = props
  const resolvedTitle = props.title.trim()
  const { ref, tier: tileTier } = useSizeTier(compactTile, TIER_LIMITS)
  const entrance = useEntrance(props.motion ?? OWN_MOTION)
  const theme = useChartTheme()

  const config = normalizeCalendarConfig(settings.calendarConfig)
  // The config is normalized on each render, so the model's memo names the four settings it needs
  // one by one. A new cell shape or a hidden legend thus redraws without building the model again.
  const { rangeMode, selectedYear, weekStart, scaleMethod, colorRamp } = config
  const encoding = useDataEncoding(settings.encoding)
  const preFilteredRows = useMemo(() => filterRows(rows, filters), [rows, filters])
  const model = useMemo(
    () =>
      buildCalendarHeatmapData({
        rows: preFilteredRows,
        encoding,
        config: { rangeMode, selectedYear, weekStart, scaleMethod },
      }),
    [preFilteredRows, encoding, rangeMode, selectedYear, weekStart, scaleMethod],
  )
  const ramp = useMemo(() => resolveCalendarRamp(colorRamp, theme), [colorRamp, theme])
  // Without the inner memo, a new object would be reported on each render, even with the years
  // unchanged.
  useReport(
    editing,
    useMemo(() => ({ calendarAvailableYears: model.availableYears }), [model]),
  )

  // Filters from other tiles are passed over here: only the one this tile sent itself says which
  // days to show as chosen.
  const ownActiveFilter = crossFiltering?.crossFilters.find(
    ({ sourceTileId }) => sourceTileId === crossFiltering.sourceTileId,
  )
  const selection = useMemo(() => readSelection(ownActiveFilter), [ownActiveFilter])
  // Passed to `chooseDay` with each click and replaced by the anchor it returns. Nothing drawn
  // depends on it, so a ref spares a redraw.
  const rangeAnchor = useRef<string>(undefined)
  const [liveAnnouncement, setLiveAnnouncement] = useState('')
  const [pinnedBucket, setPinnedBucket] = useState<number>()
  const [extent, setExtent] = useState({ mediumFullSpan: false, showAllOlderYears: false })
  const [hovered, setHovered] = useState<CalendarScene['spotlight']>()

  const send = ({ dateBucket, values, announcement }: CalendarChoice) => {
    crossFiltering?.onCrossFilter({
      sourceTileId: crossFiltering.sourceTileId,
      field: model.dateField,
      dateBucket,
      values,
    })
    if (announcement) setLiveAnnouncement(announcement)
  }
  const choose: CalendarScene['choose'] = {
    day: (date, modifiers) => {
      const choice = chooseDay(selection, rangeAnchor.current, date, modifiers)
      rangeAnchor.current = choice.anchor
      send(choice)
    },
    month: (month) => send(chooseMonth(selection, month)),
    peak: () =>
      model.summary.peakDay && send({ dateBucket: 'iso_day', values: [model.summary.peakDay.date] }),
  }
  const handleSelectPeriod = (period: Period) => {
    // The insight is marked as changed only while it is edited. Elsewhere the new period is passed
    // on with `markDirty` false.
    props.onChange({ calendarConfig: period }, { markDirty: props.editing !== undefined })
    setLiveAnnouncement(describePeriodChoice(period))
  }
  // For the spotlight, a hovered peak beats a pinned level, and a pin beats a hovered level: with
  // 3 pinned and 1 hovered, level 3 stays lit. `??` matters here, as level 0 can be pinned too.
  // Leaving `choose` undefined is how the views learn that this tile filters nothing.
  const scene: CalendarScene = {
    model,
    config,
    ramp,
    tileTier,
    entrance,
    selection,
    spotlight: hovered === 'peak' ? hovered : (pinnedBucket ?? hovered),
    choose: crossFiltering?.isSource ? choose : undefined,
    // Clears the pin and, by sending no values, the tile's filter. The result tells the caller
    // whether there was anything to clear. It is still right after the calls above it, because
    // `selection` and `pinnedBucket` keep the values of the render that made this handler.
    onEscape: () => {
      setPinnedBucket(undefined)
      if (hasSelection(selection)) send({ dateBucket: 'iso_day', values: [] })
      return hasSelection(selection) || pinnedBucket !== undefined
    },
    onRequestExpand: compactTile ? props.onRequestExpand : undefined,
  }

  // No dependency list is given, so the handle is renewed after each render and its methods draw
  // the current model, theme and config. With no grids, the markup, image and summary come back as
  // null; the flat dataset is built in any case.
  useImperativeHandle(props.ref, () => {
    const hasDays = model.grids.length > 0
    const draw = (title?: string) => buildCalendarSvgMarkup(model, theme, config, title)
    return {
      getSvgMarkup: () => (hasDays ? draw(resolvedTitle).svgMarkup : null),
      getDataURL: (background = theme.workspaceBg, title) =>
        hasDays ? rasterizeSvgToPngDataUrl(draw(title), background) : null,
      getSummaryTable: () =>
        hasDays
          ? {
              ...buildCalendarSummaryTable(model, resolvedTitle && `${resolvedTitle} — Monthly Summary`),
              accentColor: theme.primaryAccent,
            }
          : null,
      getFlatExportDataset: () => buildCalendarFlatExportDataset(model),
    }
  })

  return (
    <div ref={ref} className="@container relative h-full overflow-hidden">
      {!model.dateField ? (
        <CalendarEmptyState scene={scene} classifiedFields={props.classifiedFields} editing={editing} />
      ) : tileTier === 'small' ? (
        <SmallCalendar scene={scene} />
      ) : (
        <CalendarLayout
          scene={scene}
          extent={extent}
          onExtent={setExtent}
          isFramed={tileTier === 'full' && !props.transparentBackground}
          onChoosePeriod={props.presentationMode ? undefined : handleSelectPeriod}
          onSpotPeak={(isOn) => setHovered(isOn ? 'peak' : undefined)}
          legend={
            <Legend scene={scene} pinnedBucket={pinnedBucket} onPin={setPinnedBucket} onHover={setHovered} />
          }
        />
      )}
      <p aria-live="polite" className="sr-only">
        {liveAnnouncement}
      </p>
    </div>
  )
}
