import { Search, X } from 'lucide-react'
import { IconButton } from './IconButton'
import { TextField, type TextFieldProps } from './TextField'

interface SearchFieldProps extends Omit<TextFieldProps, 'action' | 'type'> {
  /** What is searched, such as "Filter objects": the accessible name, and the placeholder unless one is given. */
  label: string
  clearLabel?: string
}

/** Escape or the cross empties it; a second Escape is left to the view around it. */
export const SearchField = ({
  label,
  clearLabel = 'Clear',
  value,
  onChange,
  onKeyDown,
  ...rest
}: SearchFieldProps) => (
  <TextField
    role="searchbox"
    aria-label={label}
    placeholder={label}
    icon={Search}
    value={value}
    onChange={onChange}
    onKeyDown={(event) => {
      if (event.key === 'Escape' && value) {
        event.stopPropagation()
        onChange('')
      }
      onKeyDown?.(event)
    }}
    action={
      value && (
        <IconButton
          icon={X}
          label={clearLabel}
          size="small"
          tabIndex={-1}
          // The press leaves the focus in the field.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onChange('')}
        />
      )
    }
    {...rest}
  />
)
