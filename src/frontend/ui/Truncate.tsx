import type { ComponentProps, PointerEvent } from 'react'
import { cx } from './cx'

const showWhole = ({ currentTarget: line }: PointerEvent<HTMLElement>) => {
  line.title = line.scrollWidth > line.clientWidth ? (line.textContent ?? '') : ''
}

/** One line that ends in an ellipsis where room is short, and then tells the whole text to a resting pointer. */
export const Truncate = ({ className, ...rest }: ComponentProps<'span'>) => (
  <span className={cx('block min-w-0 truncate', className)} onPointerEnter={showWhole} {...rest} />
)
