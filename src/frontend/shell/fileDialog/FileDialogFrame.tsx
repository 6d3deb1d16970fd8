/*
 * Lays out the common frame of a file dialog: a title with a close button, the caller's content,
 * and a footer with the caller's extras, Cancel and the main action. It keeps no state; what the
 * dialog does comes in through `submit` and `onClose`.
 */
import { X } from 'lucide-react'
import { type ReactNode, useId } from 'react'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { ModalSurface } from '@/frontend/ui/overlay/ModalSurface'
import type { SheetAction } from '@/frontend/ui/overlay/Sheet'

interface FileDialogFrameProps {
  title: string
  /**
   * Goes both to the modal surface and to the primary button, so label, disabled state and action
   * have one source.
   */
  submit: SheetAction
  /** Under the list. */
  footer?: ReactNode
  /**
   * Shared by the close button, Cancel and the surface itself, so it has to mean leaving without a
   * result.
   */
  onClose: () => void
  children: ReactNode
}

/** A small window like the large one: the places on the shell, the files on the workspace. */
export const FileDialogFrame = ({ title, submit, footer, onClose, children }: FileDialogFrameProps) => {
  // The id of the heading is built from that of the surface, so the two stay paired and unique on
  // the page.
  const id = useId()
  return (
    <ModalSurface
      id={id}
      submit={submit}
      onClose={onClose}
      className="m-auto h-155 max-h-[calc(100%-48px)] w-230 max-w-[calc(100%-48px)] rounded-2xl starting:open:scale-98"
    >
      <div className="flex min-h-0 flex-1 flex-col bg-shell">
        <header className="flex items-center gap-3 py-2.5 pr-2.5 pl-4.5">
          <h2 id={`${id}-title`} className="min-w-0 flex-1 truncate font-semibold text-lg tracking-tight">
            {title}
          </h2>
          <IconButton icon={X} label="Close" onClick={onClose} />
        </header>
        {children}
        <footer className="flex items-center gap-2 p-2.5 pl-44">
          {footer}
          <span className="flex-1" />
          <Button onClick={onClose}>Cancel</Button>
          <Button variant="primary" disabled={submit.disabled} onClick={submit.run} data-main-action="">
            {submit.label}
          </Button>
        </footer>
      </div>
    </ModalSurface>
  )
}
