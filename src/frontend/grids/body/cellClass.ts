import { isWiderThan } from '@/frontend/common/measureTextPx'
import { cx } from '@/frontend/ui/cx'
import type { GridFont } from '@/shared/grid/widths/measureText'
import type { CellDisplay } from './displayCell'

/** The sides of a cell, as the column widths are estimated with. */
const PADDING = 24
const PILL_PADDING = 38

interface CellLook {
  font: GridFont
  padding: number
  className?: string
}

const figures = { font: 'mono', padding: PADDING } as const

const looks: Record<CellDisplay['kind'], CellLook> = {
  null: { ...figures, className: 'font-mono text-muted italic' },
  number: { ...figures, className: 'text-right font-mono tabular-nums' },
  text: { font: 'body', padding: PADDING },
  pill: { font: 'header', padding: PILL_PADDING },
}

/** The row around it sets the size of the text and the height of its line. */
export const cellClass = (display: CellDisplay, width: number): string => {
  const look = looks[display.kind]
  const text = display.kind === 'null' ? 'NULL' : display.text
  return cx(
    'min-w-0 shrink-0 whitespace-nowrap border-line border-r pr-2.75 pl-3',
    look.className,
    // A clipped cell takes the browser twice the time to paint, and few texts are too long for their column.
    isWiderThan(width - look.padding, text, look.font) && 'truncate',
  )
}
