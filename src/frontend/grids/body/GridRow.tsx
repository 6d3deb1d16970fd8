import type { ComponentProps } from 'react'
import { GridPart } from '@/frontend/common/grid/GridPart'
import { cx } from '@/frontend/ui/cx'
import type { DisplayedPosition } from './rowPlaces'

/** The head is row 1. */
export const FIRST_ROW_NUMBER = 2

interface GridRowProps extends Omit<ComponentProps<'div'>, 'role' | 'style'> {
  position: DisplayedPosition
  top: number
  height: number
  /** Where the first of its drawn cells begins. */
  start?: number
  selected?: boolean
  /** A background in place of the stripes. */
  tint?: string | false
}

/**
 * A striped row. Its cells follow one another, because cells with places of their own take the browser twice
 * as long to paint. CSS containment saves a third of the time for layout.
 */
export const GridRow = ({
  position,
  top,
  height,
  start,
  selected,
  tint,
  className,
  ...rest
}: GridRowProps) => (
  <GridPart
    role="row"
    aria-rowindex={position + FIRST_ROW_NUMBER}
    aria-selected={selected}
    style={{ top, height, paddingLeft: start }}
    className={cx(
      'absolute inset-x-0 flex contain-layout contain-size border-line border-b text-sm',
      tint || (selected ? 'bg-shell' : position % 2 === 0 ? 'bg-surface' : 'bg-subtle dark:bg-subtle/45'),
      className,
    )}
    {...rest}
  />
)
