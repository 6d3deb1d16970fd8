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
  selected?: boolean
  /** A background in place of the stripes. */
  tint?: string | false
}

/** The place of a row's cells, in the stripes of its table. */
export const GridRow = ({ position, top, height, selected, tint, className, ...rest }: GridRowProps) => (
  <GridPart
    role="row"
    aria-rowindex={position + FIRST_ROW_NUMBER}
    aria-selected={selected}
    style={{ top, height }}
    className={cx(
      'absolute inset-x-0 border-line border-b text-sm',
      tint || (selected ? 'bg-shell' : position % 2 === 0 ? 'bg-surface' : 'bg-subtle dark:bg-subtle/45'),
      className,
    )}
    {...rest}
  />
)
