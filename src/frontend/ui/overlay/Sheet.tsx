import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { IconTile } from '@/frontend/ui/IconTile'
import type { Icon } from '@/frontend/ui/icon'
import type { Tone } from '@/frontend/ui/tone'
import './overlay.css'

export interface SheetAction {
  label: string
  icon?: Icon
  disabled?: boolean
  /** It has begun, and may open a dialog of its own: the focus stays, and another press does nothing. */
  busy?: boolean
  /** Deletes or overwrites something. */
  danger?: boolean
  run: () => void
}

export interface SheetProps {
  icon?: Icon
  /** Of the icon's tile. */
  tone?: Tone
  title: ReactNode
  description?: ReactNode
  /** A small state or button in the head, before the cross. */
  aside?: ReactNode
  /** A band under the head that stays while the body scrolls. */
  pinned?: ReactNode
  /** The body reaches the edges, for panes that scroll by themselves. */
  flush?: boolean
  /** Colours the line under the head: warm where values are asked for, rose where something is at stake. */
  line?: keyof typeof lines
  /** The main action: the last button, and Enter in a field. */
  submit?: SheetAction
  /** The text of the button that closes without doing anything; null leaves the button out. */
  cancel?: string | null
  /** What the cross in the corner is called. */
  closeLabel?: string
  /** More controls, at the left of the buttons. */
  footer?: ReactNode
  /** Work is under way: nothing closes it until that ends. */
  busy?: boolean
  onClose: () => void
  children?: ReactNode
}

const lines = { warm: 'border-warm border-b', rose: 'border-rose-fg/60 border-b' }

/** Has the focus where there is no field. Never on a dangerous action: a stray Enter must not delete. */
const firstFocus = { 'data-main-action': '' }

/** What dialogs and drawers hold: a head, a body that scrolls, and a row of actions. */
export const Sheet = ({
  id,
  icon,
  tone,
  title,
  description,
  aside,
  pinned,
  flush,
  line,
  submit,
  cancel = 'Cancel',
  closeLabel = 'Close',
  footer,
  busy = false,
  closeButton = true,
  onClose,
  children,
}: SheetProps & { id: string; closeButton?: boolean }) => (
  <>
    <header className={cx('flex items-start gap-3 py-3 pr-3 pl-5', line && lines[line])}>
      {icon && (
        <span className={cx(Boolean(description) && 'mt-1.5')}>
          <IconTile icon={icon} tone={tone} size={description ? 'large' : 'normal'} />
        </span>
      )}
      <div className="wrap-anywhere min-w-0 flex-1 py-1">
        <h2 id={`${id}-title`} className="font-semibold text-lg text-strong tracking-tight">
          {title}
        </h2>
        {description && (
          <div id={`${id}-description`} className="mt-0.5 text-pretty text-secondary">
            {description}
          </div>
        )}
      </div>
      {aside && <div className="flex h-7 shrink-0 items-center">{aside}</div>}
      {closeButton && <IconButton icon={X} label={closeLabel} disabled={busy} onClick={onClose} />}
    </header>
    {pinned && <div className="border-line border-y bg-subtle px-5 py-2.5">{pinned}</div>}
    <div
      className={cx(
        'min-h-0 flex-1',
        !flush && 'sheet-body overflow-y-auto overscroll-contain px-5',
        !flush && Boolean(children) && (line || pinned ? 'py-4' : 'pt-1 pb-5'),
      )}
    >
      {children}
    </div>
    {(submit || footer) && (
      <footer className="flex items-center gap-2 border-line border-t bg-subtle px-5 py-3">
        {footer}
        <div className="ml-auto flex gap-2 empty:hidden">
          {submit && cancel !== null && (
            <Button disabled={busy} onClick={onClose} {...(submit.danger && firstFocus)}>
              {cancel}
            </Button>
          )}
          {submit && (
            <Button
              variant={submit.danger ? 'danger' : 'primary'}
              icon={submit.icon}
              busy={busy || submit.busy}
              disabled={submit.disabled}
              onClick={submit.run}
              {...(!submit.danger && firstFocus)}
            >
              {submit.label}
            </Button>
          )}
        </div>
      </footer>
    )}
  </>
)
