/*
 * Lays out a few options in columns of equal width, each a framed label around its own input. The
 * caller holds the chosen value; it goes with `onChange` into `useRadios`, and the function that
 * comes back supplies the props of each input. The frames keep no state: their look follows the
 * checked or disabled input inside them through CSS.
 */
import { useFieldAria } from './fieldAria'
import type { Option } from './option'
import { Tag } from './Tag'
import { useRadios } from './useRadios'

interface RadioGroupProps<Value extends string> {
  'aria-label'?: string
  /**
   * `value` is also the React key, so no two options may share one. `icon` is left out because
   * none is drawn.
   */
  options: readonly (Omit<Option<Value>, 'icon'> & { hint: string; tag?: string })[]
  value: Value
  onChange: (value: Value) => void
}

/** Options that take some reading: side by side, each in a frame. */
export const RadioGroup = <Value extends string>({
  options,
  value,
  onChange,
  ...rest
}: RadioGroupProps<Value>) => {
  const radio = useRadios(value, onChange)
  return (
    <div
      role="radiogroup"
      className="grid auto-cols-fr grid-flow-col content-start gap-2"
      {...useFieldAria()}
      {...rest}
    >
      {options.map(({ value: own, label, hint, tag, disabled }) => (
        <label
          key={own}
          className="flex items-start gap-2 rounded-lg border border-line px-3 py-2.5 transition-colors hover:bg-hover has-checked:border-accent has-checked:bg-pick has-disabled:opacity-45"
        >
          <input
            {...radio(own, disabled)}
            className="my-0.5 size-4 shrink-0 appearance-none rounded-full border border-edge bg-surface transition-[border] checked:border-5 checked:border-accent enabled:hover:border-accent"
          />
          <span className="min-w-0">
            <span className="mb-0.5 inline-block font-medium">{label}</span>
            {tag && (
              <span className="ml-2">
                <Tag tone="mint">{tag}</Tag>
              </span>
            )}
            <span className="block text-secondary text-sm">{hint}</span>
          </span>
        </label>
      ))}
    </div>
  )
}
