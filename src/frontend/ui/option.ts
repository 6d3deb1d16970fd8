import type { Icon } from './icon'

/** One of the values a control offers. */
export interface Option<Value extends string> {
  value: Value
  label: string
  icon?: Icon
  disabled?: boolean
}
