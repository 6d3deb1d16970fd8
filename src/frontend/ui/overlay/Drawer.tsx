import { useId } from 'react'
import { cx } from '@/frontend/ui/cx'
import { ModalSurface } from './ModalSurface'
import { Sheet, type SheetProps } from './Sheet'

const sizes = {
  sm: '[--drawer-width:320px]',
  md: '[--drawer-width:440px]',
  form: '[--drawer-width:468px]',
  lg: '[--drawer-width:640px]',
}

interface DrawerProps extends SheetProps {
  size?: keyof typeof sizes
}

/** A panel along the right edge, for details beside what they belong to. Open while it is mounted. */
export const Drawer = ({ size = 'md', ...sheet }: DrawerProps) => {
  const id = useId()
  return (
    <ModalSurface
      {...sheet}
      id={id}
      className={cx(
        'inset-y-2 right-2 left-auto h-auto w-(--drawer-width) max-h-none max-w-[calc(100%-16px)] rounded-2xl starting:open:translate-x-6',
        sizes[size],
      )}
    >
      <Sheet {...sheet} id={id} />
    </ModalSurface>
  )
}
