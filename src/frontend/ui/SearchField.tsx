import { Search, X } from 'lucide-react'
import { cx } from './cx'
import { IconButton } from './IconButton'
import { Kbd } from './Kbd'
import { TextField, type TextFieldProps } from './TextField'

interface SearchFieldProps extends Omit<TextFieldProps, 'action' | 'type'> {
  /** What is searched, such as "Filter objects": the accessible name, and the placeholder unless one is given. */
  label: string
  clearLabel?: string
  /** Shown while it is empty. Whoever owns the field listens for the key. */
  shortcut?: string
}

/** Escape or the cross empties it; a second Escape is left to the view around it. */
export const SearchField = ({
  label,
  clearLabel = 'Clear',
  shortcut,
  value,
  onChange,
  onKeyDown,
  className,
  ...rest
}: SearchFieldProps) => (
  <TextField
    role="searchbox"
    aria-label={label}
    placeholder={label}
    icon={Search}
    // Where room is short, the hint has that of the shortcut.
    className={cx(className, shortcut && '@max-[850px]:[&>input]:placeholder-shown:pr-2')}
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
      value ? (
        <IconButton
          icon={X}
          label={clearLabel}
          size="small"
          tabIndex={-1}
          // The press leaves the focus in the field.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onChange('')}
        />
      ) : (
        shortcut && (
          <span className="pointer-events-none mr-1 flex @max-[850px]:hidden text-muted">
            <Kbd keys={shortcut} />
          </span>
        )
      )
    }
    {...rest}
  />
)
