import { FolderOpen } from 'lucide-react'
import { useRef } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Field } from '@/frontend/ui/Field'
import { TextField } from '@/frontend/ui/TextField'
import { connectOnEnter } from './connectOnEnter'
import { AUTOFOCUS } from './firstFocus'

interface PathFieldProps {
  label: string
  value: string
  onChange: (path: string) => void
  onBrowse: () => void
  placeholder: string
  /** The dialog opens with the focus here. */
  begins?: boolean
  className?: string
}

/** A file, typed or chosen. */
export const PathField = ({
  label,
  value,
  onChange,
  onBrowse,
  placeholder,
  begins,
  className,
}: PathFieldProps) => {
  const field = useRef<HTMLInputElement>(null)
  const browse = () => {
    // The file dialog gives the focus back to the focused element. In this field, Enter connects.
    field.current?.focus()
    onBrowse()
  }
  return (
    <div className={`flex items-end gap-2 ${className ?? ''}`}>
      <Field label={label} className="min-w-0 flex-1">
        <TextField
          ref={field}
          value={value}
          onChange={onChange}
          onKeyDown={connectOnEnter}
          placeholder={placeholder}
          className="font-mono text-sm"
          {...(begins && AUTOFOCUS)}
        />
      </Field>
      <Button icon={FolderOpen} onClick={browse}>
        Browse…
      </Button>
    </div>
  )
}
