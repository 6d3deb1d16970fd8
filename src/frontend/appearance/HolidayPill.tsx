/*
 * Shows a holiday's greeting as a pill with two buttons. The greeting opens the theme popover at
 * the holiday backgrounds, and the other button dismisses this occurrence in the background store.
 * Both reach their stores only when clicked, so the pill follows no store state and depends on its
 * `holiday` alone.
 */
import { Sparkles } from 'lucide-react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useBackgroundStore } from './backgroundStore'
import type { HolidayOccurrence } from './backgrounds/holidayCalendar'
import { themeTrigger } from './themeTrigger'

/**
 * Shared by both buttons, which add their own padding and colours.
 */
const part = 'flex h-full items-center gap-1.5 rounded-full transition-colors'

/** Tells why the home view has dressed up, and how to be rid of it. */
export const HolidayPill = ({ holiday }: { holiday: HolidayOccurrence }) => (
  <div className="kx-glass-pill flex h-8 items-center whitespace-nowrap rounded-full border border-hairline bg-surface text-muted text-sm shadow-card">
    <button
      type="button"
      {...themeTrigger}
      onClick={() =>
        useWorkbenchStore.getState().openThemePopover({ tab: 'background', backgroundTab: 'holiday' })
      }
      className={`${part} pr-2 pl-3 font-medium text-strong hover:text-accent`}
    >
      <Sparkles className="text-warm" />
      {holiday.preset.greeting}
    </button>
    <span aria-hidden>·</span>
    <button
      type="button"
      onClick={() => useBackgroundStore.getState().dismissActiveHoliday(holiday.occurrenceKey)}
      className={`${part} pr-3 pl-2 text-secondary hover:text-strong`}
    >
      Hide
    </button>
  </div>
)
