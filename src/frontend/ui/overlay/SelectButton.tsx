/*
 * Draws the closed face of a select: an optional icon, the chosen text or a muted placeholder, an
 * optional preview and a chevron. It keeps no state; whoever uses it passes the text and the
 * handlers. SelectLook is the part of its props that Select passes through from its own user.
 */
import { ChevronDown } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { cx } from '@/frontend/ui/cx'
import { useFieldAria } from '@/frontend/ui/fieldAria'
import type { Icon } from '@/frontend/ui/icon'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { textBox } from '@/frontend/ui/textBox'

/**
 * The keys are also the allowed values of variant, so a new look needs only an entry here.
 */
const selectLooks = {
  standard: textBox.standard,
  inline: textBox.inline,
  /** For toolbars: only the text and the chevron until the pointer comes. */
  quiet:
    'rounded-md border border-transparent text-strong transition-colors hover:bg-hover aria-expanded:bg-pick',
}

interface SelectButtonProps extends ComponentProps<'button'> {
  variant?: keyof typeof selectLooks
  size?: 'normal' | 'small'
  icon?: Icon
  /** What is chosen; without it the placeholder shows. */
  text: string | undefined
  preview?: ReactNode
  placeholder?: string
}

/** What whoever uses a select may say about its button. */
export type SelectLook = Pick<
  SelectButtonProps,
  'variant' | 'size' | 'placeholder' | 'disabled' | 'className'
>

/**
 * Only an undefined text brings the placeholder. The remaining props are spread after those of
 * useFieldAria, so a prop given here wins over one of the same name, even when it is undefined;
 * className is added to the button's classes instead.
 */
export const SelectButton = ({
  variant = 'standard',
  size = 'normal',
  icon: Icon,
  text,
  preview,
  placeholder = 'Choose…',
  className,
  ...rest
}: SelectButtonProps) => (
  <button
    type="button"
    className={cx(
      'inline-flex min-w-0 items-center gap-1.5 text-left',
      selectLooks[variant],
      size === 'small' ? 'h-6 pr-1.5 pl-2 text-sm' : 'h-7 pr-2 pl-2.5',
      className,
    )}
    {...useFieldAria()}
    {...rest}
  >
    {Icon && (
      <span className="text-secondary">
        <Icon />
      </span>
    )}
    {text === undefined ? (
      <Truncate className="flex-1 text-muted">{placeholder}</Truncate>
    ) : (
      <TruncateMiddle className="flex-1">{text}</TruncateMiddle>
    )}
    {preview}
    <ChevronDown className="text-muted" />
  </button>
)
