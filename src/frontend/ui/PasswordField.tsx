import { Eye, EyeOff } from 'lucide-react'
import { useState } from 'react'
import { IconButton } from './IconButton'
import { TextField, type TextFieldProps } from './TextField'

interface PasswordFieldProps extends Omit<TextFieldProps, 'type' | 'action'> {
  /** Tells several passwords apart: `noun` is for the tooltip of the eye button, `name` for its label. */
  secret?: { noun: string; name: string }
}

export const PasswordField = ({ secret, ...props }: PasswordFieldProps) => {
  const [shown, setShown] = useState(false)
  const verb = shown ? 'Hide' : 'Show'
  return (
    <TextField
      // Browsers ignore "off" and fill in a stored password. They leave a new password to the user.
      autoComplete="new-password"
      {...props}
      type={shown ? 'text' : 'password'}
      action={
        <IconButton
          icon={shown ? EyeOff : Eye}
          label={secret ? `${verb} ${secret.name}` : verb}
          tooltip={secret && `${verb} ${secret.noun}`}
          size="small"
          disabled={props.disabled}
          onClick={() => setShown(!shown)}
        />
      }
    />
  )
}
