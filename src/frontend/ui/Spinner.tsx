import { cx } from './cx'

/** A turning ring in the colour and size of an icon. Whoever shows it says in words what is going on. */
export const Spinner = ({ className }: { className?: string }) => (
  <svg
    viewBox="0 0 16 16"
    fill="none"
    strokeWidth="1.75"
    strokeLinecap="round"
    aria-hidden="true"
    className={cx('shrink-0 animate-spin stroke-current', className ?? 'size-3.5')}
  >
    <circle cx="8" cy="8" r="6.25" className="opacity-25" />
    <path d="M8 1.75A6.25 6.25 0 0 1 14.25 8" />
  </svg>
)
