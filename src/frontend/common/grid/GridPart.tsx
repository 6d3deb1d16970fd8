import type { ComponentProps } from 'react'

interface GridPartProps extends ComponentProps<'div'> {
  role: 'grid' | 'rowgroup' | 'row' | 'columnheader' | 'gridcell'
}

/** Not a real table, because the browser would lay that out as a whole. The role tells what each part is. */
export const GridPart = (props: GridPartProps) => <div {...props} />
