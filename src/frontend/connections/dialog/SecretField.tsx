import { Lock } from 'lucide-react'
import { Field } from '@/frontend/ui/Field'
import { PasswordField } from '@/frontend/ui/PasswordField'
import type { TextFieldProps } from '@/frontend/ui/TextField'
import { AUTOFOCUS } from './firstFocus'

interface SecretFieldProps extends Pick<TextFieldProps, 'value' | 'onChange' | 'placeholder' | 'onKeyDown'> {
  label: string
  /** The dialog opens with the focus here. */
  begins?: boolean
  /** A secret is stored, and whether the next save removes it; absent where none is. */
  stored?: { clears: boolean; onClears: (clears: boolean) => void }
  className?: string
}

/** A password of which the page never learns more than whether one is stored. */
export const SecretField = ({ label, begins, stored, className, ...field }: SecretFieldProps) => (
  <div className={`relative ${className ?? ''}`}>
    <Field
      label={
        <span className="flex items-center gap-1">
          <Lock className="size-3" />
          {label}
        </span>
      }
    >
      <PasswordField {...field} {...(begins && AUTOFOCUS)} />
    </Field>
    {stored && !field.value && (
      <button
        type="button"
        onClick={() => stored.onClears(!stored.clears)}
        className="absolute top-0 right-0 rounded-sm text-accent text-sm hover:underline"
      >
        {stored.clears ? 'Keep saved' : 'Clear saved'}
      </button>
    )}
  </div>
)
