/*
 * Lays out the choices of one entry side by side as radio buttons that `MenuList` treats as rows
 * of their own. Hovering focuses a pill, as it does for other rows.
 */
import type { MenuPills } from './menuEntry'

interface MenuPillRowProps {
  entry: MenuPills
  /**
   * Called without a check or a question. `MenuList` passes its `run`, so a choice closes the
   * whole menu.
   */
  onChoose: (choice: MenuPills['choices'][number]) => void
}

export const MenuPillRow = ({ entry, onChoose }: MenuPillRowProps) => (
  <fieldset className="flex gap-1 px-2 pb-1.5">
    <legend className="py-1 font-semibold text-muted text-xs">{entry.label}</legend>
    {entry.choices.map((choice) => (
      <button
        key={choice.label}
        type="button"
        role="menuitemradio"
        tabIndex={-1}
        title={choice.tooltip}
        aria-label={choice.tooltip}
        aria-checked={choice.checked}
        onPointerMove={({ currentTarget }) => currentTarget.focus({ preventScroll: true })}
        onClick={() => onChoose(choice)}
        className="h-6 flex-1 rounded-md border border-hairline px-2 text-sm outline-none focus:border-accent not-aria-checked:focus:bg-pick aria-checked:border-accent aria-checked:bg-accent aria-checked:font-medium aria-checked:text-accent-fg"
      >
        {choice.label}
      </button>
    ))}
  </fieldset>
)
