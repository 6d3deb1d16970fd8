import { useId } from 'react'
import { cx } from '@/frontend/ui/cx'
import { ModalSurface } from './ModalSurface'
import { Sheet, type SheetProps } from './Sheet'

const sizes = {
  sm: 'w-100',
  md: 'w-130',
  lg: 'w-180',
  xl: 'w-240',
  full: 'h-full w-full',
}

export interface DialogProps extends SheetProps {
  size?: keyof typeof sizes
}

/** A question or a form in front of the window. Open while it is mounted: `{renaming && <Dialog … />}`. */
export const Dialog = ({ size = 'md', ...sheet }: DialogProps) => {
  const id = useId()
  return (
    <ModalSurface
      {...sheet}
      id={id}
      className={cx(
        'mx-auto mt-[min(12vh,120px)] mb-auto max-h-[calc(100vh-2*min(12vh,120px))] max-w-[calc(100vw-32px)] rounded-2xl',
        'starting:open:scale-98',
        sizes[size],
      )}
    >
      <Sheet {...sheet} id={id} />
    </ModalSurface>
  )
}
