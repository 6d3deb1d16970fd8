import { type Search, X } from 'lucide-react'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { TextField } from '@/frontend/ui/TextField'

interface FilterBoxProps {
  label: string
  placeholder: string
  clearLabel: string
  value: string
  onChange: (value: string) => void
  onEnter?: () => void
  icon?: typeof Search
  className?: string
}

/** A box that filters while one types. Escape or the cross empties it; a second Escape is left to the view. */
export const FilterBox = ({
  label,
  placeholder,
  clearLabel,
  value,
  onChange,
  onEnter,
  icon,
  className,
}: FilterBoxProps) => (
  <TextField
    size="small"
    aria-label={label}
    placeholder={placeholder}
    icon={icon}
    value={value}
    onChange={onChange}
    onKeyDown={(event) => {
      if (event.key === 'Enter') onEnter?.()
      if (event.key !== 'Escape' || value === '') return
      event.stopPropagation()
      onChange('')
    }}
    className={cx(value.trim() !== '' && '[&>input]:border-accent', className)}
    action={
      value !== '' && (
        <IconButton
          icon={X}
          label={clearLabel}
          size="small"
          tabIndex={-1}
          // The press leaves the focus in the box.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onChange('')}
        />
      )
    }
  />
)
