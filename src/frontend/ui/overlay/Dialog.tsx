import { useId } from 'react'
import { cx } from '@/frontend/ui/cx'
import { ModalSurface } from './ModalSurface'
import { Sheet, type SheetProps } from './Sheet'

/** Above the middle, so that a body that grows does so downwards. */
const upper = 'top-[min(12%,120px)] mx-auto mb-auto max-h-[calc(100%-min(12%,120px)-32px)]'

const sizes = {
  sm: `${upper} w-100`,
  md: `${upper} w-130`,
  lg: `${upper} w-180`,
  /** As wide as `lg`, for a long form that needs the window's height. */
  tall: 'top-[clamp(24px,50%-400px,120px)] mx-auto mb-auto max-h-[calc(100%-clamp(24px,50%-400px,120px)-24px)] w-180',
  xl: 'm-auto max-h-[calc(100%-48px)] w-240',
  /** Two panes of a steady height. */
  panes: 'm-auto h-[min(760px,86%)] max-h-none w-265',
}

interface DialogProps extends SheetProps {
  size?: keyof typeof sizes
  staysOnEscape?: boolean
}

/** A question or a form in front of the window. Open while it is mounted: `{renaming && <Dialog … />}`. */
export const Dialog = ({ size = 'md', staysOnEscape, ...sheet }: DialogProps) => {
  const id = useId()
  return (
    <ModalSurface
      {...sheet}
      id={id}
      staysOnEscape={staysOnEscape}
      className={cx('max-w-[calc(100%-48px)] rounded-2xl starting:open:scale-98', sizes[size])}
    >
      <Sheet {...sheet} id={id} />
    </ModalSurface>
  )
}
