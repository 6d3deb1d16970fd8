/*
 * Draws a row of tabs from a list and reports which one the user moves to. The selection lives
 * with the caller: a tab counts as selected when its value equals the one passed in, so nothing
 * changes on screen until the caller passes the new value back. Focus selects as well as a click,
 * which lets keyboard movement switch parts without a further key press.
 */
import { formatCount } from '@/shared/counts'
import { cx } from './cx'
import type { Option } from './option'
import { roving } from './roving'

/**
 * The keys are also the allowed values of `variant`, so an entry added here can be chosen at once.
 */
const looks = {
  line: {
    list: 'gap-1 overflow-x-auto border-line border-b [scrollbar-width:none]',
    tab: 'h-8 rounded-t-md border-transparent border-b-2 px-2 pt-0.5 -outline-offset-2 aria-selected:border-accent',
  },
  /** The main choice of a view, in a container. Its counts stand in parentheses. */
  filled: {
    list: 'flex-wrap gap-0.5 py-1',
    tab: 'relative h-7 rounded-md px-2.25 hover:bg-hover aria-selected:bg-accent aria-selected:*:text-accent-fg @max-[1080px]:px-1.75 @max-[1080px]:text-sm @max-[1080px]:gap-1 @max-[1000px]:[&>svg]:hidden @max-[850px]:px-2.25 @max-[850px]:not-aria-selected:*:last:sr-only',
  },
  /** For parts that have underlined tabs of their own. */
  segmented: {
    list: 'w-fit rounded-lg bg-track p-0.5',
    tab: 'h-6 rounded-md px-2.25 aria-selected:bg-pill aria-selected:shadow-low dark:aria-selected:inset-ring dark:aria-selected:inset-ring-strong/15',
  },
}

interface TabsProps<Value extends string> {
  'aria-label': string
  /**
   * Values must differ within the list, since each is also the React key.
   */
  tabs: readonly (Option<Value> & {
    /**
     * Zero is drawn; only undefined leaves the count out.
     */
    count?: number /** A dot: something is set there. */
    marked?: boolean
  })[]
  /**
   * If no tab has this value, none is shown as selected.
   */
  value: Value
  /**
   * Must bear repeats: pressing an unselected tab can report it on focus and again on click, as
   * only the focus handler skips the current value.
   */
  onChange: (value: Value) => void
  variant?: keyof typeof looks
  className?: string
}

/** The parts of a view or dialog as underlined words. The arrow keys go from one to the next and show it. */
export const Tabs = <Value extends string>({
  tabs,
  value,
  onChange,
  variant = 'line',
  className,
  ...rest
}: TabsProps<Value>) => (
  <div
    role="tablist"
    className={cx('flex', looks[variant].list, className)}
    {...roving('horizontal')}
    {...rest}
  >
    {tabs.map(({ value: own, label, icon: Icon, count, marked, disabled }) => (
      <button
        key={own}
        type="button"
        role="tab"
        data-roving="0"
        aria-selected={own === value}
        disabled={disabled}
        onClick={() => onChange(own)}
        onFocus={() => own !== value && onChange(own)}
        className={cx(
          'flex shrink-0 items-center gap-1.5 text-secondary transition-colors enabled:hover:text-strong disabled:opacity-45 aria-selected:font-medium aria-selected:text-strong',
          looks[variant].tab,
        )}
      >
        {Icon && <Icon />}
        <span
          className="grid after:invisible after:h-0 after:font-medium after:content-[attr(data-label)]"
          data-label={label}
        >
          {label}
        </span>
        {count !== undefined && (
          <span className="font-normal text-muted text-xs tabular-nums">
            {variant === 'filled' ? `(${count})` : formatCount(count)}
          </span>
        )}
        {marked && <span className="size-1.5 rounded-full bg-accent" />}
      </button>
    ))}
  </div>
)
