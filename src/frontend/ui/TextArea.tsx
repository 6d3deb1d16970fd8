/*
 * Wraps a controlled textarea that hands its caller the text, not the event. Attributes from a
 * surrounding field are spread first, so the caller's own win. The default three rows give a
 * minimum height of 3 * 20 + 10 = 70 px.
 */
import type { ComponentProps } from 'react'
import { cx } from './cx'
import { useFieldAria } from './fieldAria'
import { textBox } from './textBox'

interface TextAreaProps extends Omit<ComponentProps<'textarea'>, 'value' | 'onChange'> {
  value: string
  onChange: (value: string) => void
}

/** Begins with `rows` lines and grows with its text. */
export const TextArea = ({ value, onChange, rows = 3, className, ...rest }: TextAreaProps) => (
  <textarea
    value={value}
    onChange={(event) => onChange(event.target.value)}
    spellCheck={false}
    style={{ minHeight: rows * 20 + 10 }}
    className={cx(
      textBox.standard,
      'field-sizing-content block max-h-60 w-full resize-none px-2.5 py-1',
      className,
    )}
    {...useFieldAria()}
    {...rest}
  />
)
