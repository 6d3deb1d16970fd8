/*
 * Draws one calendar grid as an SVG that scales to the box it gets, with month and weekday labels,
 * the days and a tooltip. Pointer, focus, click and key events bubble from the days to one group,
 * whose handlers find the day through the `data-date` of the event's target. Two states drive the
 * rest: the element that the tooltip belongs to, and the date last focused, which decides where
 * the tab stop is. A chosen day or month goes to the scene's `choose`; without it, nothing can be
 * selected from here.
 */
import { type KeyboardEvent, type MouseEvent, type SyntheticEvent, useEffect, useState } from 'react'
import { useWhileEntering } from '@/frontend/insights/motion/entrance'
import type { CalendarScene } from '@/frontend/insights/visuals/calendar/calendarScene'
import { hasSelection } from '@/frontend/insights/visuals/calendar/calendarSelection'
import { listWeekdayLabels } from '@/frontend/insights/visuals/calendar/calendarTexts'
import { cx } from '@/frontend/ui/cx'
import { roving } from '@/frontend/ui/roving'
import { useSize } from '@/frontend/ui/useSize'
import { clamp } from '@/shared/clamp'
import { epochDayToIsoDay } from '@/shared/insights/engine/calendar/calendarDays'
import type { CalendarGrid, CalendarMonthLabel } from '@/shared/insights/engine/calendar/calendarHeatmap'
import { DayCells } from './DayCells'
import { DayTooltip } from './DayTooltip'
import { measureGrid } from './gridGeometry'
import './calendar.css'

const WAVE_MS = 760
const TILE_WAIT_MS = 90
const GRID_STAGGER_MS = 120
/**
 * In ems, so the room kept at the right edge grows with the font: at a font size of 10, no month
 * label starts later than 22 units before the edge.
 */
const MONTH_LABEL_WIDTH_EM = 2.2
/**
 * Columns are weeks and rows are weekdays, so a step sideways is 7 days and a step up or down is
 * 1. Up from the top row therefore leads to the bottom of the column before.
 */
const DAY_STEPS: Partial<Record<string, number>> = { ArrowLeft: -7, ArrowRight: 7, ArrowUp: -1, ArrowDown: 1 }

/**
 * An SVG element gets no click from the keyboard, even with the role of a button, so both keys are
 * handled by hand.
 */
const isPress = ({ key }: KeyboardEvent): boolean => key === 'Enter' || key === ' '

const MonthLabel = ({ scene, month, x }: { scene: CalendarScene; month: CalendarMonthLabel; x: number }) => {
  const { choose, selection } = scene
  const isChosen = selection.selectedMonthSet.has(month.isoMonth)
  const name = `${month.label} ${month.year}`
  // Serves the click and the key press alike. Preventing the default keeps the space key from
  // scrolling the page.
  const handleMonthClick = (event: SyntheticEvent) => {
    event.preventDefault()
    event.stopPropagation()
    choose?.month(month)
  }
  // Without `choose` this is undefined, and spreading undefined adds nothing: the label stays
  // plain text without role or handlers.
  const control = choose && {
    role: 'button',
    'aria-label': `Filter ${name}`,
    'aria-pressed': isChosen,
    'data-roving': 0,
    onClick: handleMonthClick,
    onKeyDown: (event: KeyboardEvent) => isPress(event) && handleMonthClick(event),
  }
  return (
    <text
      x={x}
      y={12}
      aria-label={name}
      className={cx(
        isChosen ? 'fill-accent font-bold' : 'fill-muted font-semibold',
        choose && 'cursor-pointer outline-offset-0 hover:fill-accent',
      )}
      {...control}
    >
      {month.label}
    </text>
  )
}

interface DayGridProps {
  scene: CalendarScene
  grid: CalendarGrid
  /** Its place among the grids that are drawn together. */
  gridIndex: number
  /** Shrinks the grid to the available height. Otherwise its height follows from its width. */
  fillsHeight?: boolean
}

/** The days of one year or less, in columns of weeks. One listener of each kind serves all its days. */
export const DayGrid = ({ scene, grid, gridIndex, fillsHeight }: DayGridProps) => {
  const { model, config, tileTier, entrance, selection, spotlight, choose } = scene
  const { showMonths, showWeekdays, cellSize, pitch, left, top, width, height } = measureGrid(
    grid.weekCount,
    tileTier,
    config,
  )
  const box = useSize(2)
  // The drawing takes the size of its place; its labels stay near the size of other text.
  const scale = Math.min(box.width / width, box.height / height) || 1
  // The SVG is scaled as a whole, so dividing by the scale keeps text near 10 pixels on the screen
  // until a limit is met. At a scale of 0.8 it is 12.5 units, which is 10 pixels; at 0.5 the 20
  // units are cut to 13.5, which is 6.75 pixels. An empty box would give a scale of 0, hence the
  // fallback to 1 above.
  const fontSize = clamp(10 / scale, 7.5, 13.5)
  // Not cleared on blur, so the tab stop stays at the day last visited. If the grid no longer has
  // that date, the first cell takes over.
  const [focusedDate, setFocusedDate] = useState<string>()
  // Set by focus as well as by the pointer. It holds the element, not the date, because the
  // tooltip needs an anchor.
  const [hoveredCellTip, setHoveredCellTip] = useState<SVGElement>()
  // Grids start one after the other: in a tier other than `full`, the third one waits 90 + 2 * 120
  // = 330 ms on top of the entrance's own delay.
  const wave = useWhileEntering(
    entrance && {
      ...entrance,
      delayMs: entrance.delayMs + (tileTier === 'full' ? 0 : TILE_WAIT_MS) + gridIndex * GRID_STAGGER_MS,
    },
    WAVE_MS,
  )
  const cellOn = (date: string | undefined) => grid.cells.find((cell) => cell.date === date)
  // The target can also be the group itself, which has no `data-date` and so gives no cell.
  const cellAt = (target: EventTarget | undefined) =>
    target instanceof SVGElement ? cellOn(target.dataset.date) : undefined
  // Looked up again on each render, so the tooltip follows new figures and disappears once its
  // date has left the grid.
  const tipCell = cellAt(hoveredCellTip)

  useEffect(() => {
    if (!hoveredCellTip) return
    // A day focused by key keeps its tooltip: moving the focus may have scrolled the page.
    const hide = () => !hoveredCellTip.matches(':focus-visible') && setHoveredCellTip(undefined)
    // Scroll events of inner containers do not bubble, so they are caught in the capture phase.
    // Removing the listener needs the same flag.
    window.addEventListener('scroll', hide, true)
    return () => window.removeEventListener('scroll', hide, true)
  }, [hoveredCellTip])

  const showTip = ({ target }: SyntheticEvent) => target instanceof SVGElement && setHoveredCellTip(target)
  // Clears the tooltip only if it still belongs to the element being left. If one day has the
  // focus and the pointer has moved to another, the blur of the first must not close the tooltip
  // of the second.
  const hideTip = ({ target }: SyntheticEvent) =>
    setHoveredCellTip((shown) => (shown === target ? undefined : shown))
  const handleDayClick = (event: MouseEvent) => {
    const cell = cellAt(event.target)
    // Stopped even if no day was hit, so that a click between the days does not reach handlers
    // further out.
    event.stopPropagation()
    // The event goes along because it carries the modifier keys.
    if (cell) choose?.day(cell.date, event)
  }
  const handleCellKeyDown = (event: KeyboardEvent<SVGElement>) => {
    const cell = cellAt(event.target)
    const step = DAY_STEPS[event.key]
    if (!cell) return
    // Escape hides the tooltip in either case, but counts as used only if the scene had something
    // to end.
    if (event.key === 'Escape') {
      setHoveredCellTip(undefined)
      // If there is nothing to end here, the dialog around gets the key.
      if (!scene.onEscape()) return
    } else if (isPress(event)) choose?.day(cell.date, event)
    else if (step)
      event.currentTarget
        .querySelector<SVGElement>(`[data-date="${epochDayToIsoDay(cell.epochDay + step)}"]`)
        ?.focus()
    else return
    // Reached only by keys that were used here, to keep the page from scrolling. An arrow that
    // points past the grid finds no element and leaves the focus where it is, but still ends up
    // here.
    event.preventDefault()
  }

  return (
    <div className={cx('flex flex-col justify-center', fillsHeight && 'min-h-0 flex-1')} ref={box.ref}>
      <div className="contents" {...roving('horizontal')}>
        {/* biome-ignore lint/a11y/noSvgWithoutTitle: the grid in it has the name */}
        <svg
          viewBox={`0 0 ${width} ${height}`}
          style={{ fontSize }}
          className={cx('min-h-0 w-full overflow-visible', tileTier === 'wide' && 'max-h-39')}
        >
          {showMonths &&
            grid.monthLabels.map((month) => (
              <MonthLabel
                key={month.isoMonth}
                scene={scene}
                month={month}
                x={Math.min(left + month.colIndex * pitch, width - MONTH_LABEL_WIDTH_EM * fontSize)}
              />
            ))}
          {showWeekdays &&
            listWeekdayLabels(config.weekStart).map(({ label, row }) => (
              <text
                key={label}
                y={top + row * pitch + cellSize * 0.78}
                className="fill-muted font-medium text-[0.95em]"
              >
                {label}
              </text>
            ))}
          {/* biome-ignore lint/a11y/useSemanticElements: a drawing has no tables */}
          <g
            role="grid"
            aria-label={`${model.measureLabel} activity calendar ${grid.label}`}
            transform={`translate(${left} ${top})`}
            className={cx('calendar-grid outline-none', choose && 'cursor-pointer')}
            tabIndex={-1}
            data-moves={entrance && ''}
            data-entering={wave && ''}
            data-spotlight={spotlight}
            data-has-selection={hasSelection(selection) || undefined}
            onPointerOver={showTip}
            onPointerOut={hideTip}
            onFocus={(event) => {
              showTip(event)
              setFocusedDate(cellAt(event.target)?.date)
            }}
            onBlur={hideTip}
            onClick={handleDayClick}
            onKeyDown={handleCellKeyDown}
          >
            {/* biome-ignore lint/a11y/useSemanticElements: days are read out as one run, and take the focus themselves */}
            <g role="row">
              <DayCells
                cells={grid.cells}
                model={model}
                ramp={scene.ramp}
                selection={selection}
                spotlight={spotlight}
                cellSize={cellSize}
                pitch={pitch}
                isCircle={config.cellShape === 'circle'}
                tabStop={(cellOn(focusedDate) ?? grid.cells[0])?.date}
                waveDelayMs={wave?.delayMs}
              />
            </g>
          </g>
        </svg>
      </div>
      {hoveredCellTip && tipCell && (
        <DayTooltip model={model} cell={tipCell} anchor={hoveredCellTip} canFilter={choose !== undefined} />
      )}
    </div>
  )
}
