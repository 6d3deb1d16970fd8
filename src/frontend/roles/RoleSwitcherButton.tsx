/*
 * Shows one round button per role preset and, below them, a popover for the active role. Clicking
 * an inactive role goes through `changeRole`, which updates the role store and then the workbench;
 * clicking the active one only toggles the popover flag in the same store. The group's element is
 * both the popover's anchor and the place where focus is restored.
 */
import { useState } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { cx } from '@/frontend/ui/cx'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { ROLE_LIST, type WorkspaceRolePreset } from '@/shared/roles/rolePresets'
import { changeRole } from './changeRole'
import { RoleAvatarHeadSvg } from './RolePortrait'
import { useRoleStore } from './roleStore'

const RolePopover = lazyPart(() => import('./RolePopover'), 'RolePopover')

const RoleSegment = ({ id, label, description }: WorkspaceRolePreset) => {
  const isActive = useRoleStore((state) => state.role === id)
  // `hasOverrides` describes the current role only, so the other segments get a constant false and
  // show no dot.
  const isCustomized = useRoleStore((state) => isActive && state.hasOverrides)
  const isOpen = useRoleStore((state) => state.rolePopoverOpen)
  const { toggleRolePopover, setRolePopoverOpen } = useRoleStore.getState()
  // Goes through `changeRole` rather than the store's `setRole`, which would leave the workbench
  // unreconciled. A popover still open for the previous role is closed.
  const choose = () => {
    changeRole(id)
    setRolePopoverOpen(false)
  }
  const hint = isActive ? 'Click to customize role tools' : description
  return (
    <Tooltip side="bottom" text={`${label}${isCustomized ? ' (Customized)' : ''} — ${hint}`}>
      <button
        type="button"
        aria-label={isActive ? `${label} (active — click to customize)` : `Switch to ${label}`}
        aria-pressed={isActive}
        aria-haspopup={isActive ? 'dialog' : undefined}
        aria-expanded={isActive ? isOpen : undefined}
        onClick={isActive ? toggleRolePopover : choose}
        className={cx(
          'relative grid size-7 place-items-center rounded-full transition',
          isActive ? 'bg-accent' : 'opacity-60 hover:opacity-100 focus-visible:opacity-100',
        )}
      >
        <RoleAvatarHeadSvg role={id} active={isActive} />
        {isCustomized && (
          <span
            role="img"
            aria-label="Customized role settings"
            className="absolute top-0 right-0 size-2 rounded-full bg-warm ring-2 ring-surface"
          />
        )}
      </button>
    </Tooltip>
  )
}

/** The three roles as faces. The active one opens the popover, as the settings menu and the palette do. */
export const RoleSwitcherButton = () => {
  const isOpen = useRoleStore((state) => state.rolePopoverOpen)
  // State rather than a ref: setting it renders again, so the popover gets a mounted anchor.
  const [group, setGroup] = useState<HTMLElement | null>(null)
  // Held here because the popover unmounts on closing, which would lose a state of its own.
  const [isCustomizing, setIsCustomizing] = useState(false)
  const closePopover = (cause: 'escape' | 'outside') => {
    useRoleStore.getState().setRolePopoverOpen(false)
    // After Escape the focus returns to the active role's button. After a click outside it stays
    // where the user put it.
    if (cause === 'escape') group?.querySelector<HTMLElement>('[aria-pressed=true]')?.focus()
  }
  return (
    <>
      <fieldset
        ref={setGroup}
        aria-label="Workspace Persona"
        className={cx(
          'flex shrink-0 gap-0.5 rounded-full border bg-track p-px transition-colors',
          isOpen ? 'border-accent' : 'border-hairline',
        )}
      >
        {ROLE_LIST.map((preset) => (
          <RoleSegment key={preset.id} {...preset} />
        ))}
      </fieldset>
      <AwaitParts>
        {isOpen && group && (
          <RolePopover
            anchor={group}
            isCustomizing={isCustomizing}
            onCustomize={setIsCustomizing}
            onClose={closePopover}
          />
        )}
      </AwaitParts>
    </>
  )
}
