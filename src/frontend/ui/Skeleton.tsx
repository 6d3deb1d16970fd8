import { cx } from './cx'

/** Holds the place of what is being loaded; the class gives it the size of that. */
export const Skeleton = ({ className }: { className: string }) => (
  <span aria-hidden="true" className={cx('block animate-pulse rounded-sm bg-pick', className)} />
)
