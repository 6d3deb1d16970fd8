import { cx } from '@/frontend/ui/cx'
import { SearchField } from '@/frontend/ui/SearchField'
import type { TextFieldProps } from '@/frontend/ui/TextField'

interface FilterBoxProps extends Pick<TextFieldProps, 'ref' | 'value' | 'onChange' | 'icon' | 'className'> {
  label: string
  placeholder: string
  clearLabel: string
  onEnter?: () => void
  /** Why its text filters nothing. */
  problem?: string
}

/** Filters while the user types, and is highlighted while it holds a text. */
export const FilterBox = ({ value, icon, onEnter, problem, className, ...rest }: FilterBoxProps) => (
  <SearchField
    size="small"
    value={value}
    // A narrow box cuts it off.
    title={problem ?? (value || undefined)}
    aria-invalid={problem !== undefined}
    // A column's box has no room for one.
    icon={icon}
    onKeyDown={(event) => event.key === 'Enter' && onEnter?.()}
    className={cx(value.trim() !== '' && !problem && '[&>input]:border-accent', className)}
    {...rest}
  />
)
