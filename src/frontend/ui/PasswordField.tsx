import { Eye, EyeOff } from 'lucide-react'
import { useState } from 'react'
import { IconButton } from './IconButton'
import { TextField, type TextFieldProps } from './TextField'

export const PasswordField = (props: Omit<TextFieldProps, 'type' | 'action'>) => {
  const [shown, setShown] = useState(false)
  return (
    <TextField
      // Browsers fill in "off" all the same; a new password is left to the user.
      autoComplete="new-password"
      {...props}
      type={shown ? 'text' : 'password'}
      action={
        <IconButton
          icon={shown ? EyeOff : Eye}
          label={shown ? 'Hide' : 'Show'}
          size="small"
          disabled={props.disabled}
          onClick={() => setShown(!shown)}
        />
      }
    />
  )
}
