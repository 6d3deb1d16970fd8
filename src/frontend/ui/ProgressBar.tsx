/*
 * Draws a thin bar filled to a given share, or a gliding stretch while the share is unknown.
 */
import { cx } from './cx'

interface ProgressBarProps {
  'aria-label': string
  /** From 0 to 1; left out while unknown. */
  value?: number
  className?: string
}

/**
 * The fraction is scaled twice: 0.256 is announced as 26 but drawn 25.6% wide. Nothing here clamps
 * it.
 */
export const ProgressBar = ({ value, className, ...rest }: ProgressBarProps) => (
  <div
    role="progressbar"
    aria-valuemin={0}
    aria-valuemax={100}
    aria-valuenow={value === undefined ? undefined : Math.round(value * 100)}
    className={cx('h-1 overflow-hidden rounded-full bg-pick', className)}
    {...rest}
  >
    <div
      style={value === undefined ? undefined : { width: `${value * 100}%` }}
      className={cx(
        'h-full rounded-full bg-accent',
        value === undefined ? 'w-1/3 animate-glide motion-reduce:w-full' : 'transition-[width]',
      )}
    />
  </div>
)
