/*
 * Draws a message box whose `kind` decides its colours, its default icon and how assistive
 * technology announces it. It keeps no state, so whoever renders it also decides when it goes
 * away.
 */
import { CircleAlert, CircleCheck, Info, TriangleAlert, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from './cx'
import { IconButton } from './IconButton'
import type { Icon } from './icon'

/**
 * The keys of this table are the allowed values of `kind`, so a new entry extends the prop's type
 * as well.
 */
const kinds = {
  info: { icon: Info, look: 'border-sky-fg/20 bg-sky', sign: 'text-sky-fg' },
  success: { icon: CircleCheck, look: 'border-mint-fg/20 bg-mint', sign: 'text-mint-fg' },
  warning: { icon: TriangleAlert, look: 'border-amber-fg/25 bg-amber', sign: 'text-amber-fg' },
  error: { icon: CircleAlert, look: 'border-rose-fg/25 bg-rose', sign: 'text-rose-fg' },
}

interface CalloutProps {
  /**
   * "error" gets the role `alert`, which interrupts a screen reader; the others get `status`,
   * which waits for a pause.
   */
  kind: keyof typeof kinds
  /** Replaces the icon of the kind. */
  icon?: Icon
  /**
   * Runs into the children on the same line, with a space between them.
   */
  title?: string
  /** One or two small buttons. */
  action?: ReactNode
  /**
   * The dismiss button appears only when this is given.
   */
  onDismiss?: () => void
  dismissLabel?: string
  children?: ReactNode
}

/** A message inside a view, next to what it is about. */
export const Callout = ({
  kind,
  icon,
  title,
  action,
  onDismiss,
  dismissLabel = 'Dismiss',
  children,
}: CalloutProps) => {
  const { look, sign } = kinds[kind]
  // A custom icon replaces the shape only; its colour still comes from `sign` of the kind.
  const Icon = icon ?? kinds[kind].icon
  return (
    <div
      role={kind === 'error' ? 'alert' : 'status'}
      className={cx('flex items-start gap-2 rounded-lg border py-1.25 pr-1.5 pl-2.5', look)}
    >
      <Icon className={cx('my-1 size-4', sign)} />
      <div className="min-w-0 flex-1 select-text py-0.5 text-strong last:pr-1 [overflow-wrap:anywhere]">
        {title && <strong className="mr-0.5 font-semibold">{title} </strong>}
        {children}
      </div>
      {action && <div className="flex shrink-0 gap-1">{action}</div>}
      {onDismiss && <IconButton icon={X} label={dismissLabel} size="small" onClick={onDismiss} />}
    </div>
  )
}
