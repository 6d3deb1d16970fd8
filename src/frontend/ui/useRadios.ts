import { useId } from 'react'

/**
 * Returns the properties of each radio input of a group: one name binds them, so that the arrow keys choose.
 */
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
