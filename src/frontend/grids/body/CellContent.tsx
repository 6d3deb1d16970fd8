/*
 * Chooses what a cell shows by the kind of its display: the word NULL, a pill in the colours of
 * its tone, or else the bare text.
 */
import { cx } from '@/frontend/ui/cx'
import { toneLook } from '@/frontend/ui/tone'
import type { CellDisplay } from './displayCell'

/** `cellClass` gives the cell around it the matching face. */
export const CellContent = ({ display }: { display: CellDisplay }) => {
  switch (display.kind) {
    case 'null':
      return 'NULL'
    case 'pill':
      return (
        <span className={cx('rounded-full px-2 py-0.5 font-medium text-xs', toneLook[display.tone])}>
          {display.text}
        </span>
      )
    default:
      return display.text
  }
}
