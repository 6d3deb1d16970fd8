import { formatCount } from '@/shared/counts'
import { cx } from './cx'
import type { Option } from './option'
import { roving } from './roving'

interface TabsProps<Value extends string> {
  'aria-label': string
  tabs: readonly (Option<Value> & { count?: number })[]
  value: Value
  onChange: (value: Value) => void
  className?: string
}

/** The parts of a view or dialog as underlined words. The arrow keys go from one to the next and show it. */
export const Tabs = <Value extends string>({
  tabs,
  value,
  onChange,
  className,
  ...rest
}: TabsProps<Value>) => (
  <div
    role="tablist"
    className={cx('flex gap-1 overflow-x-auto border-line border-b [scrollbar-width:none]', className)}
    {...roving('horizontal')}
    {...rest}
  >
    {tabs.map(({ value: own, label, icon: Icon, count, disabled }) => (
      <button
        key={own}
        type="button"
        role="tab"
        data-roving="0"
        aria-selected={own === value}
        disabled={disabled}
        onClick={() => onChange(own)}
        onFocus={() => own !== value && onChange(own)}
        className="flex h-8 shrink-0 items-center gap-1.5 rounded-t-md border-transparent border-b-2 px-2 pt-0.5 text-secondary transition-colors -outline-offset-2 enabled:hover:text-strong disabled:opacity-45 aria-selected:border-accent aria-selected:font-medium aria-selected:text-strong"
      >
        {Icon && <Icon />}
        <span
          className="grid after:invisible after:h-0 after:font-medium after:content-[attr(data-label)]"
          data-label={label}
        >
          {label}
        </span>
        {count !== undefined && (
          <span className="font-normal text-muted text-xs tabular-nums">{formatCount(count)}</span>
        )}
      </button>
    ))}
  </div>
)
