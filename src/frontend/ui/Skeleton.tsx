import { cx } from './cx'

/** Holds the place of something that is loading; the class gives its size. */
export const Skeleton = ({ className }: { className: string }) => (
  <span aria-hidden="true" className={cx('block animate-pulse rounded-sm bg-pick', className)} />
)
