import type { ComponentProps } from 'react'

interface GridPartProps extends ComponentProps<'div'> {
  role: 'grid' | 'rowgroup' | 'row' | 'columnheader' | 'gridcell'
}

/** The browser lays out a real table as a whole; the parts of ours stand alone and tell what they are. */
export const GridPart = (props: GridPartProps) => <div {...props} />
