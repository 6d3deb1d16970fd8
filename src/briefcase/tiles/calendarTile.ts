import { classes, emptyNote, html, makePressable, svg } from '@/briefcase/elements'
import { clamp } from '@/shared/clamp'
import type { BriefcaseCalendar, BriefcaseCalendarDay } from '@/shared/exports/briefcaseBlocks'
import { select, type TileView } from './tileView'

const CELL = 12
const PITCH = 15
const LEVELS = [0, 1, 2, 3, 4]

const renderSummary = ({ summary }: BriefcaseCalendar): HTMLElement => {
  const stats = [
    ['Total', summary.totalFormatted],
    ['Active Days', String(summary.activeDays)],
    ['Daily Avg', summary.dailyAverageFormatted],
    ['Peak Day', summary.peakDayLabel],
    ['Best Streak', summary.longestStreakDays > 0 && `${summary.longestStreakDays}d`],
  ] as const
  const boxes = stats.map(([label, value]) => value && html('div', html('dt', label), html('dd', value)))
  return html('dl.bf-cal-stats', ...boxes)
}

const renderCell = ({ level, isNegative }: BriefcaseCalendarDay, index: number, isCircle: boolean) => {
  const x = 4 + PITCH * Math.floor(index / 7)
  const y = 4 + PITCH * (index % 7)
  const look = classes('bf-cal-cell', `bf-cal-level-${clamp(level, 0, 4)}`, isNegative && 'bf-cal-negative')
  return isCircle
    ? svg('circle', { class: look, cx: x + CELL / 2, cy: y + CELL / 2, r: 5.5 })
    : svg('rect', { class: look, x, y, width: CELL, height: CELL, rx: 3 })
}

const showTip = (tip: HTMLElement, text: string, { clientX, clientY }: MouseEvent) => {
  tip.textContent = text
  tip.hidden = false
  tip.style.left = `${Math.min(window.innerWidth - 220, clientX + 12)}px`
  tip.style.top = `${Math.max(8, clientY - 34)}px`
}

const renderGrid = (view: TileView, { days, dateField, cellShape }: BriefcaseCalendar): SVGElement => {
  const tip = html('div.bf-floating-tip', { hidden: true })
  view.onMount(() => {
    document.body.append(tip)
    return () => tip.remove()
  })
  const cells = days.map((day, index) => {
    const { date, valueFormatted = 'No activity', isoMonth } = day
    const cell = renderCell(day, index, cellShape === 'circle')
    cell.addEventListener('mousemove', (event) => showTip(tip, `${date} · ${valueFormatted}`, event))
    cell.addEventListener('mouseleave', () => {
      tip.hidden = true
    })
    if (!view.isSource) return cell
    const selectMonth = () => select(view, { field: dateField, dateBucket: 'iso_month', value: isoMonth })
    cell.classList.add('bf-clickable')
    // Every day selects its month, so the keyboard stops at one day of each.
    if (isoMonth === days[index - 1]?.isoMonth) cell.addEventListener('click', selectMonth)
    else {
      cell.setAttribute('role', 'button')
      cell.setAttribute('aria-label', isoMonth)
      makePressable(cell, `${view.key} month ${isoMonth}`, selectMonth)
    }
    return cell
  })
  const width = Math.max(180, PITCH * Math.ceil(days.length / 7) + 12)
  return svg('svg', { viewBox: `0 0 ${width} 115`, style: `--width: ${width}px` }, ...cells)
}

export const renderCalendarTile = (view: TileView): HTMLElement => {
  const { calendar } = view.tile
  if (!calendar?.days.length) return emptyNote('No calendar activity data available.')
  return html(
    'div.bf-cal',
    { 'data-ramp': calendar.colorRamp },
    renderSummary(calendar),
    html('div.bf-cal-grid', { 'data-key': `${view.key} days` }, renderGrid(view, calendar)),
    html('div.bf-cal-legend', 'Less', ...LEVELS.map((level) => html(`i.bf-cal-level-${level}`)), 'More'),
  )
}
