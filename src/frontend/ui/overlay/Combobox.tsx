import { ChevronDown } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { IconButton } from '@/frontend/ui/IconButton'
import { TextField } from '@/frontend/ui/TextField'
import { OptionList } from './OptionList'
import { flatOptions, matchingOptions, type SelectOption, type SelectOptions } from './selectOption'
import { useOptionList } from './useOptionList'

interface ComboboxProps {
  /** The accessible name, needed where no Field gives one. */
  label?: string
  options: SelectOptions<string>
  value: string
  onChange: (value: string) => void
  /** Takes any text; the options are proposals. */
  free?: boolean
  placeholder?: string
}

/** A field that finds one of many options while you type. */
export const Combobox = ({ label, options, value, onChange, free = false, placeholder }: ComboboxProps) => {
  const field = useRef<HTMLInputElement>(null)
  /** What has been typed since the last choice. */
  const [typed, setTyped] = useState<string | null>(null)
  const shown = typed ? matchingOptions(options, typed) : options
  const leave = () => {
    setTyped(null)
    control.close()
  }
  const pick = (option: SelectOption<string>) => {
    leave()
    onChange(option.value)
  }
  const control = useOptionList(shown, pick)
  const { list, fieldProps } = control
  const open = (start: string | undefined) => {
    if (field.current) control.open(field.current, start)
  }

  const onKeyDown = (event: KeyboardEvent) => {
    if (control.onKey(event) || list || (event.key !== 'ArrowDown' && event.key !== 'ArrowUp')) return
    event.preventDefault()
    event.stopPropagation()
    open(value)
  }

  return (
    <>
      <TextField
        ref={field}
        aria-label={label}
        aria-autocomplete="list"
        {...fieldProps}
        placeholder={placeholder}
        value={typed ?? flatOptions(options).find((option) => option.value === value)?.label ?? value}
        onChange={(text) => {
          setTyped(text)
          if (free) onChange(text)
          open(free ? undefined : flatOptions(matchingOptions(options, text))[0]?.value)
        }}
        // The first press takes the whole text, ready to be typed over; the next ones place the caret.
        onMouseDown={(event) => {
          if (list) return
          event.preventDefault()
          event.currentTarget.focus()
          event.currentTarget.select()
          open(value)
        }}
        onKeyDown={onKeyDown}
        onBlur={leave}
        action={
          <IconButton
            icon={ChevronDown}
            label="Show options"
            size="small"
            tabIndex={-1}
            // The press leaves the focus in the field.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => {
              field.current?.focus()
              if (list) control.close()
              else open(value)
            }}
          />
        }
      />
      {list && <OptionList list={list} label={label} value={value} />}
    </>
  )
}
