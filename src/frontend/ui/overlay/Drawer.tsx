import { useId } from 'react'
import { ModalSurface } from './ModalSurface'
import { Sheet, type SheetProps } from './Sheet'

/** A panel along the right edge, for details beside what they belong to. Open while it is mounted. */
export const Drawer = (sheet: SheetProps) => {
  const id = useId()
  return (
    <ModalSurface
      {...sheet}
      id={id}
      className="inset-y-2 right-2 left-auto h-auto w-(--drawer-width) [--drawer-width:468px] max-h-none max-w-[calc(100%-16px)] rounded-2xl starting:open:translate-x-6"
    >
      <Sheet {...sheet} id={id} />
    </ModalSurface>
  )
}
