import type { KeyboardEvent } from 'react'
import { Button } from '@/frontend/ui/Button'
import type { MenuAction } from './menuEntry'

interface MenuQuestionProps {
  entry: MenuAction
  onCancel: () => void
  onConfirm: () => void
}

const focusOther = (event: KeyboardEvent<HTMLElement>) => {
  if (!['Tab', 'ArrowLeft', 'ArrowRight'].includes(event.key)) return
  event.preventDefault()
  event.stopPropagation()
  event.currentTarget.querySelector<HTMLElement>('button:not(:focus)')?.focus()
}

/** Stands in the place of a menu's item until the user has made sure. */
export const MenuQuestion = ({ entry, onCancel, onConfirm }: MenuQuestionProps) => (
  // biome-ignore lint/a11y/useSemanticElements: nothing here is a form
  <div
    role="group"
    onKeyDown={focusOther}
    // As wide as the menu is without it.
    className="w-0 min-w-full rounded-md bg-rose p-2 text-rose-fg"
  >
    <p className="wrap-anywhere mb-2 line-clamp-4 text-pretty">{entry.question}</p>
    <div className="grid grid-cols-2 gap-1.5">
      <Button
        role="menuitem"
        size="small"
        ref={(button) => button?.focus()}
        onClick={({ currentTarget }) => {
          // The focused button disappears, so the menu takes the focus and the keys go on working.
          currentTarget.closest<HTMLElement>('[role=menu]')?.focus()
          onCancel()
        }}
      >
        Cancel
      </Button>
      <Button role="menuitem" size="small" variant="danger" onClick={onConfirm}>
        {entry.confirm ?? entry.label}
      </Button>
    </div>
  </div>
)
