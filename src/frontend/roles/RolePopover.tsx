/*
 * Shows a floating panel for choosing a workspace role and adjusting the tools that come with it.
 * The role, the capabilities and the overrides flag are read from the role store, and changes go
 * through the handlers of changeRole, so the panel keeps no copy of them. Whether the list of
 * tools is unfolded is up to the parent. Focus starts on the selected card and returns there after
 * a reset.
 */
import { ChevronDown, RotateCcw, SlidersHorizontal } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { CheckBadge } from '@/frontend/ui/CheckBadge'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { cx } from '@/frontend/ui/cx'
import type { Icon } from '@/frontend/ui/icon'
import { Floating } from '@/frontend/ui/overlay/Floating'
import { Tag } from '@/frontend/ui/Tag'
import { CAPABILITY_META } from '@/shared/roles/roleCapabilities'
import type { WorkspaceRolePreset } from '@/shared/roles/rolePresets'
import { changeRole, handleResetOverrides, handleToggleCapability } from './changeRole'
import { RoleCards } from './RoleCards'
import { RoleAvatarHeadSvg } from './RolePortrait'
import { selectActiveRoleMeta, useRoleStore } from './roleStore'

/**
 * Filtered once when the module loads, as the list doesn't depend on the role or on any state.
 */
const FEATURED_CAPABILITIES = CAPABILITY_META.filter(({ featuredInPopover }) => featuredInPopover)

/**
 * The content of one card in RoleCards. Its layout is made of spans because it ends up inside a
 * label element, where HTML allows no block elements such as div.
 */
const PresetCard = ({ preset, isSelected }: { preset: WorkspaceRolePreset; isSelected: boolean }) => (
  <span className="-my-0.5 flex items-start gap-2.5">
    <span className={cx('rounded-full p-0.5', isSelected ? 'bg-accent' : 'bg-line')}>
      <RoleAvatarHeadSvg role={preset.id} active={isSelected} size={29} />
    </span>
    <span className="grid min-w-0 flex-1">
      <span className="flex items-center justify-between font-semibold">
        {preset.label}
        {isSelected && <CheckBadge />}
      </span>
      <span className="text-secondary text-sm">{preset.description}</span>
      <span className="mt-1.5 flex flex-wrap gap-1">
        {preset.featureChips.map((chip) => (
          <Tag key={chip} writing="words">
            {chip}
          </Tag>
        ))}
      </span>
    </span>
  </span>
)

/**
 * One checkbox for each featured capability. The box shows the current value, while its border
 * shows whether that value differs from the role's default: a tool that is on by default and
 * switched off gets the warm border, and loses it when switched on again.
 */
const CapabilityBoxes = () => {
  const capabilities = useRoleStore((state) => state.capabilities)
  const { defaultCapabilities } = useRoleStore(selectActiveRoleMeta)
  return (
    <div className="grid grid-cols-2 gap-1">
      {FEATURED_CAPABILITIES.map(({ key, label, description }) => (
        <div
          key={key}
          title={description}
          className={cx(
            'rounded-lg border',
            capabilities[key] === defaultCapabilities[key] ? 'border-line' : 'border-warm',
          )}
        >
          <Checkbox row checked={capabilities[key]} onChange={(value) => handleToggleCapability(key, value)}>
            <span className="text-sm">{label}</span>
          </Checkbox>
        </div>
      ))}
    </div>
  )
}

interface RolePopoverProps {
  anchor: Element
  /**
   * Held by the parent. The button below only asks for the opposite value through onCustomize, and
   * nothing unfolds until the parent passes it back.
   */
  isCustomizing: boolean
  onCustomize: (isCustomizing: boolean) => void
  onClose: (cause: 'escape' | 'outside') => void
}

export const RolePopover = ({ anchor, isCustomizing, onCustomize, onClose }: RolePopoverProps) => {
  const role = useRoleStore((state) => state.role)
  const hasOverrides = useRoleStore((state) => state.hasOverrides)
  const cards = useRef<HTMLDivElement>(null)
  // Finds the selected card by its checked radio input, so it depends on RoleCards rendering real
  // inputs inside the wrapper that holds this ref. Without a match it does nothing.
  const focusCard = () => cards.current?.querySelector<HTMLElement>(':checked')?.focus()
  // Runs once after mounting, when the ref is set. The empty list keeps later renders, such as one
  // caused by ticking a tool, from pulling focus back to the cards.
  useEffect(focusCard, [])

  // Used twice: with an icon in the header, and without one under the unfolded tools. It gives
  // false while there are no overrides, which React renders as nothing. The fixed height of both
  // rows keeps the layout still when the button comes or goes.
  const resetButton = (icon?: Icon) =>
    hasOverrides && (
      <Button
        size="small"
        variant="muted"
        icon={icon}
        onClick={() => {
          handleResetOverrides()
          // The button disappears together with the overrides.
          focusCard()
        }}
      >
        Reset to Role Default
      </Button>
    )
  return (
    <Floating
      role="dialog"
      aria-label="Workspace Role"
      anchor={anchor}
      align="end"
      keepFocus
      className="w-98 max-w-[calc(100%-24px)] p-3"
      onDismiss={onClose}
    >
      <div className="mb-2.5 pl-0.5">
        <div className="flex h-5 items-center justify-between">
          <Caption>Workspace Role</Caption>
          {resetButton(RotateCcw)}
        </div>
        <h2 className="font-semibold text-lg tracking-tight">Tailor tools to your workflow</h2>
      </div>
      <div ref={cards}>
        <RoleCards
          aria-label="Workspace role presets"
          selected={role}
          onPick={changeRole}
          className="grid gap-2"
        >
          {(preset, isSelected) => <PresetCard preset={preset} isSelected={isSelected} />}
        </RoleCards>
      </div>
      <button
        type="button"
        aria-expanded={isCustomizing}
        onClick={() => onCustomize(!isCustomizing)}
        className="mt-2 flex h-7 w-full items-center gap-2 rounded-md px-2 font-medium transition-colors hover:bg-hover"
      >
        <SlidersHorizontal className="text-muted" />
        Customize visible tools
        {hasOverrides && <Tag tone="amber">Modified</Tag>}
        <ChevronDown
          className={cx('ml-auto text-muted transition-transform', isCustomizing && 'rotate-180')}
        />
      </button>
      {isCustomizing && (
        <div className="mt-1">
          <CapabilityBoxes />
          <div className="mt-1.5 -mb-1 flex h-6 items-center justify-between pl-0.5 text-muted text-xs">
            Open tabs stay intact when hiding tools.
            {resetButton()}
          </div>
        </div>
      )}
    </Floating>
  )
}
