/*
 * Draws the roles as a radio group of cards, with an invisible radio input stretched over each
 * card to take clicks and focus. The parent owns the selection and supplies the content of a card
 * through children. Key presses bubble from the inputs to the group, which handles Home, End,
 * Enter and Space there.
 */
import type { KeyboardEvent, ReactNode } from 'react'
import { cx } from '@/frontend/ui/cx'
import { useRadios } from '@/frontend/ui/useRadios'
import { ROLE_LIST, type WorkspaceRolePreset } from '@/shared/roles/rolePresets'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'

interface RoleCardsProps {
  'aria-label': string
  selected: WorkspaceRole
  /** Also for the card that is selected already. */
  onPick: (role: WorkspaceRole) => void
  /** Left out, Enter picks like a click. */
  onEnter?: () => void
  className: string
  children: (preset: WorkspaceRolePreset, isSelected: boolean) => ReactNode
}

/** One card for each role, of which one is selected. */
export const RoleCards = ({ selected, onPick, onEnter, children, ...group }: RoleCardsProps) => {
  const radio = useRadios(selected, onPick)
  // The browser handles the arrow keys, but not these.
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const radios = [...event.currentTarget.querySelectorAll('input')]
    // Returns a function, so building the table below moves nothing yet. Place 0 is the first card
    // and -1 the last. The click goes through the input's own handlers, as a mouse click would.
    const pickAt = (place: number) => () => {
      radios.at(place)?.focus()
      radios.at(place)?.click()
    }
    const pickAgain = () => onPick(selected)
    const act = { Home: pickAt(0), End: pickAt(-1), Enter: onEnter ?? pickAgain, ' ': pickAgain }[event.key]
    // Other keys, arrows among them, keep their browser behaviour because preventDefault comes
    // after this exit.
    if (!act) return
    event.preventDefault()
    act()
  }
  return (
    <div role="radiogroup" onKeyDown={onKeyDown} {...group}>
      {ROLE_LIST.map((preset) => {
        // Also guards the click handler below: a radio that is already checked fires no change
        // event, so a click on it has to report the pick itself.
        const isSelected = preset.id === selected
        return (
          <label
            key={preset.id}
            className={cx(
              'relative block rounded-xl border p-3 transition-[border-color,background-color,box-shadow]',
              isSelected
                ? 'border-accent bg-pick ring-1 ring-accent'
                : 'border-line bg-subtle hover:border-hairline hover:shadow-card dark:border-hairline',
            )}
          >
            <input
              {...radio(preset.id)}
              aria-label={preset.label}
              aria-description={preset.description}
              onClick={() => isSelected && onPick(preset.id)}
              className="absolute inset-0 z-1 size-full appearance-none rounded-[inherit] outline-offset-3"
            />
            {children(preset, isSelected)}
          </label>
        )
      })}
    </div>
  )
}
