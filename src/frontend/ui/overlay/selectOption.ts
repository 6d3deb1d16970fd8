import type { ReactNode } from 'react'
import type { Option } from '@/frontend/ui/option'

export interface SelectOption<Value extends string> extends Option<Value> {
  /** A second line that says more. */
  description?: string
  /** Shown when the pointer rests on it. */
  hint?: string
  /** A small picture behind the label, such as the colours of a palette. */
  preview?: ReactNode
}

interface OptionGroup<Value extends string> {
  label: string
  options: readonly SelectOption<Value>[]
}

export type SelectOptions<Value extends string> = readonly (SelectOption<Value> | OptionGroup<Value>)[]

export const flatOptions = <Value extends string>(options: SelectOptions<Value>) =>
  options.flatMap((entry) => ('options' in entry ? entry.options : [entry]))

/** The options whose label holds the text, in their groups. */
export const matchingOptions = <Value extends string>(
  options: SelectOptions<Value>,
  text: string,
): SelectOptions<Value> => {
  const wanted = text.trim().toLowerCase()
  const matches = ({ label }: SelectOption<Value>) => label.toLowerCase().includes(wanted)
  return options.flatMap((entry): SelectOptions<Value> => {
    if (!('options' in entry)) return matches(entry) ? [entry] : []
    const left = entry.options.filter(matches)
    return left.length > 0 ? [{ ...entry, options: left }] : []
  })
}
