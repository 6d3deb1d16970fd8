import type { Choices } from '@/frontend/insights/style/StyleRows'
import { Button } from '@/frontend/ui/Button'

interface ChoiceButtonsProps<Value extends string> {
  label: string
  choices: Choices<Value>
  value: Value
  onChoose: (value: Value) => void
  /** Takes the focus when the menu around it opens. */
  takesFocus?: boolean
}

/** The choices of a small menu, in two columns. Unlike radio buttons, arrow keys don't choose them. */
export const ChoiceButtons = <Value extends string>({
  label,
  choices,
  value,
  onChoose,
  takesFocus,
}: ChoiceButtonsProps<Value>) => (
  <fieldset aria-label={label} className="grid min-w-0 grid-cols-2 gap-1 py-1.5">
    <span className="col-span-2 font-medium text-secondary text-sm">{label}</span>
    {choices.map(([own, text]) => (
      <Button
        key={own}
        size="small"
        variant={own === value ? 'active' : 'standard'}
        aria-pressed={own === value}
        data-autofocus={(takesFocus && own === value) || undefined}
        onClick={() => onChoose(own)}
      >
        {text}
      </Button>
    ))}
  </fieldset>
)
