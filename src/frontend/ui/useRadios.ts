import { useId } from 'react'

/** Returns the properties of a group's radio inputs: one name binds them, so the arrow keys choose. */
export const useRadios = <Value extends string>(
  chosen: Value | undefined,
  onChange: (value: Value) => void,
) => {
  const name = useId()
  return (value: Value, disabled?: boolean) => ({
    type: 'radio',
    name,
    checked: value === chosen,
    disabled,
    onChange: () => onChange(value),
  })
}
