/*
 * Offers the environment tags as a row of toggle buttons, with the current one pressed. It holds
 * no state: a click reports the tag through `onChange`, and the mark moves only when the parent
 * passes the new `value` back.
 */
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { cx } from '@/frontend/ui/cx'
import { useFieldAria } from '@/frontend/ui/fieldAria'
import { type EnvironmentTag, VALID_ENVIRONMENT_TAGS } from '@/shared/connections/connectionProfile'

interface EnvironmentPickerProps {
  value: EnvironmentTag
  /**
   * Called on a click on the chosen tag too, with the same tag, so there is no way to end up with
   * none.
   */
  onChange: (environment: EnvironmentTag) => void
}

/** The chosen environment in the colours that mark its connections everywhere else. */
export const EnvironmentPicker = ({ value, onChange }: EnvironmentPickerProps) => (
  // biome-ignore lint/a11y/useSemanticElements: a fieldset would need a legend besides the field's label
  <div role="group" className="flex gap-1" {...useFieldAria()}>
    {VALID_ENVIRONMENT_TAGS.map((environment) => {
      const { label, bg, fg } = getEnvironmentStyle(environment)
      // Forced-colours mode overrides the inline colours, so the chosen button also gets a ring
      // there.
      const isChosen = environment === value
      return (
        <button
          key={environment}
          type="button"
          aria-pressed={isChosen}
          onClick={() => onChange(environment)}
          style={isChosen ? { background: bg, color: fg, borderColor: fg } : undefined}
          className={cx(
            'h-7 rounded-md border px-2.25 transition-colors',
            isChosen
              ? 'font-medium forced-colors:ring-2 forced-colors:ring-current'
              : 'border-hairline text-secondary hover:bg-hover hover:text-strong',
          )}
        >
          {label}
        </button>
      )
    })}
  </div>
)
