import type { ComponentProps, PointerEvent } from 'react'
import { cx } from './cx'

const showWhole = ({ currentTarget: line }: PointerEvent<HTMLElement>) => {
  // An empty title would hide the title of the row around it.
  if (line.scrollWidth > line.clientWidth) line.title = line.textContent ?? ''
  else line.removeAttribute('title')
}

/** One line that ends in an ellipsis when room is short. The tooltip then shows the whole text. */
export const Truncate = ({ className, ...rest }: ComponentProps<'span'>) => (
  <span className={cx('block min-w-0 truncate', className)} onPointerMove={showWhole} {...rest} />
)
