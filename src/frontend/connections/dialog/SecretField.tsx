import { Lock } from 'lucide-react'
import { Field } from '@/frontend/ui/Field'
import { PasswordField } from '@/frontend/ui/PasswordField'
import type { TextFieldProps } from '@/frontend/ui/TextField'
import { AUTOFOCUS } from './firstFocus'

interface SecretFieldProps extends Pick<TextFieldProps, 'value' | 'onChange' | 'onKeyDown'> {
  label: string
  placeholder: string
  /** Replaces the placeholder while a stored secret is kept. */
  storedPlaceholder: string
  isStored: boolean | undefined
  /** The next save removes the stored secret. */
  clears: boolean
  onClears: (clears: boolean) => void
  /** The dialog opens with the focus here. */
  begins?: boolean
  className?: string
}

/** A secret of which the page never learns more than whether one is stored. */
export const SecretField = ({
  label,
  placeholder,
  storedPlaceholder,
  isStored = false,
  clears,
  onClears,
  begins,
  className,
  ...field
}: SecretFieldProps) => (
  <div className={`relative ${className ?? ''}`}>
    <Field
      label={
        <span className="flex items-center gap-1">
          <Lock className="size-3" />
          {label}
        </span>
      }
    >
      <PasswordField
        {...field}
        placeholder={isStored && !clears ? storedPlaceholder : placeholder}
        {...(begins && AUTOFOCUS)}
      />
    </Field>
    {isStored && !field.value && (
      <button
        type="button"
        onClick={() => onClears(!clears)}
        className="absolute top-0 right-0 rounded-sm text-accent text-sm hover:underline"
      >
        {clears ? 'Keep saved' : 'Clear saved'}
      </button>
    )}
  </div>
)
