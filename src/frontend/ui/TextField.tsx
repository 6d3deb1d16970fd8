/*
 * Draws a controlled one-line input with room for an icon before the text and a button after it.
 * `className` styles the surrounding span, while the remaining properties reach the input itself,
 * after the surrounding field's attributes, and so override them.
 */
import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'
import { useFieldAria } from './fieldAria'
import type { Icon } from './icon'
import { textBox } from './textBox'

/**
 * The native `size` is a number of characters, so it is left out to free the name for the two
 * heights.
 */
export interface TextFieldProps extends Omit<ComponentProps<'input'>, 'size' | 'value' | 'onChange'> {
  value: string
  onChange: (value: string) => void
  variant?: keyof typeof textBox
  size?: 'normal' | 'small'
  icon?: Icon
  /** One small icon button at the end, inside the border. */
  action?: ReactNode
}

export const TextField = ({
  value,
  onChange,
  variant = 'standard',
  size = 'normal',
  icon: Icon,
  action,
  className,
  onKeyDown,
  ...rest
}: TextFieldProps) => (
  <span className={cx('relative flex min-w-0 items-center', className)}>
    <input
      type="text"
      value={value}
      onChange={(event) => onChange(event.target.value)}
      autoComplete="off"
      spellCheck={false}
      className={cx(
        textBox[variant],
        'w-full min-w-0 text-ellipsis',
        size === 'small' ? 'h-6 text-sm' : 'h-7',
        Icon ? 'pl-7.5' : size === 'small' ? 'pl-2' : 'pl-2.5',
        action ? 'pr-7' : 'pr-2',
      )}
      // The keys that an input method composes a word with are its own: its Enter takes the word.
      onKeyDown={(event) => {
        // `onKeyDown` is taken out of `rest` above; left there, the later spread would replace
        // this handler and its check.
        if (!event.nativeEvent.isComposing) onKeyDown?.(event)
      }}
      {...useFieldAria()}
      {...rest}
    />
    {Icon && (
      <span className="pointer-events-none absolute left-2.5 text-muted">
        <Icon />
      </span>
    )}
    {action && <span className="absolute right-px flex">{action}</span>}
  </span>
)
