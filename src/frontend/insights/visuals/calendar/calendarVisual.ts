/*
 * Registers the calendar as a visual: its label and icon, its lazily loaded view and style panel,
 * and the settings it begins with. Both adapt and the starter let buildStarterCalendarConfig pick
 * the date and measure, but adapt respects what an insight already has.
 */
import { CalendarDays } from 'lucide-react'
import { lazyPart } from '@/frontend/common/lazyPart'
import type { Visual } from '@/frontend/insights/visuals/visual'
import { DEFAULT_CALENDAR_CONFIG } from '@/shared/insights/configs/normalizeCalendarConfig'
import { asXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import { buildStarterCalendarConfig } from '@/shared/insights/starters/buildStarterCalendarConfig'

export const CALENDAR_VISUAL: Visual = {
  label: 'Calendar',
  icon: CalendarDays,
  tone: 'mint',
  View: lazyPart(() => import('./CalendarHeatmapVisual'), 'CalendarHeatmapVisual'),
  Style: lazyPart(() => import('./CalendarStyle'), 'CalendarStyle'),
  styleHeading: 'Calendar Style',
  adapt: ({ encoding, calendarConfig: existing }, { classifiedFields }) => {
    const { calendarConfig, dateField, measureField } = buildStarterCalendarConfig(
      classifiedFields,
      encoding,
      existing,
    )
    // The picked measure only fills an empty y; measures already there stay.
    const y = encoding.y.length === 0 && measureField ? [measureField] : encoding.y
    // Without a date field nothing is spread, so the existing x fields remain.
    return { calendarConfig, encoding: { ...encoding, y, ...(dateField && asXLevels([dateField])) } }
  },
  starter: {
    blankName: 'Untitled Activity Calendar',
    nameSuffix: 'Activity',
    // A copy, so that new calendars do not share the default object.
    blank: () => ({ calendarConfig: { ...DEFAULT_CALENDAR_CONFIG } }),
    fromFirstRows: ({ encoding }, { classifiedFields }) => {
      const { calendarConfig, dateField, measureField } = buildStarterCalendarConfig(
        classifiedFields,
        encoding,
      )
      const y = measureField ? [measureField] : []
      // Unlike adapt, this replaces x and y even when no field was found.
      return { calendarConfig, encoding: { ...encoding, y, ...asXLevels(dateField ? [dateField] : []) } }
    },
  },
}
