import { type ComponentProps, useRef } from 'react'
import { cx } from './cx'
import { textBox } from './textBox'

interface RenameFieldProps extends Pick<ComponentProps<'input'>, 'className' | 'placeholder'> {
  'aria-label': string
  name: string
  /** Called only with a changed name, trimmed and not empty. */
  onRename: (name: string) => void
  /** Called when the field is left empty. */
  onClear?: () => void
  /** Called however the renaming ends. When a key ended it, the caller must place the focus. */
  onEnd: (byKey: boolean) => void
}

const takeFocus = (field: HTMLInputElement | null) => {
  field?.focus()
  field?.select()
}

/** Stands in for a name while it is typed over. Enter and leaving the field keep the text, Escape drops it. */
export const RenameField = ({ name, onRename, onClear, onEnd, className, ...rest }: RenameFieldProps) => {
  const hasEnded = useRef(false)
  const end = (typed: string, byKey: boolean) => {
    if (hasEnded.current) return
    hasEnded.current = true
    if (!typed.trim()) onClear?.()
    else if (typed.trim() !== name) onRename(typed.trim())
    onEnd(byKey)
  }
  return (
    <input
      ref={takeFocus}
      defaultValue={name}
      autoComplete="off"
      spellCheck={false}
      onBlur={({ currentTarget }) => end(currentTarget.value, false)}
      onKeyDown={(event) => {
        if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
        event.preventDefault()
        end(event.key === 'Enter' ? event.currentTarget.value : name, true)
      }}
      className={cx(textBox.standard, 'field-sizing-content px-1.5', className)}
      {...rest}
    />
  )
}
