import type { KeyboardEvent } from 'react'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { mayViewTakeFocus } from '@/frontend/ui/freeFocus'
import { useLayers } from '@/frontend/ui/overlay/layers'
import { runByKey } from './runShownSql'
import { useShownSqlTab } from './useShownSqlTab'

/** The focus stays in a field, dialog or list where the user went while the view was loading. */
export const focusEditor = (editor: { focus: () => void } | null): void => {
  if (mayViewTakeFocus() && !useLayers.getState().some(({ kind }) => kind !== 'panel')) editor?.focus()
}

/** By tab. */
const cursors = new Map<string, number>()

/** Where a text that was begun before the editor came goes on. */
export const findEarlyCursor = (tabId: string): number => cursors.get(tabId) ?? 0

const openField = (field: HTMLTextAreaElement | null) => {
  const cursor = findEarlyCursor(shownSqlTab(useWorkbenchStore.getState()).id)
  field?.setSelectionRange(cursor, cursor)
  focusEditor(field)
}

const takeText = ({ value, selectionEnd }: HTMLTextAreaElement) => {
  const { id } = shownSqlTab(useWorkbenchStore.getState())
  cursors.set(id, selectionEnd)
  useWorkbenchStore.getState().updateSqlTabContent(id, value)
}

/** Tab stays in the text, as it does in the editor, or the next keys would press some button. */
const takeKey = (event: KeyboardEvent) => {
  if (event.key === 'Tab') event.preventDefault()
  runByKey(event)
}

/** Unseen, it takes what is typed while the editor's code is loading, and the keys that run it. */
export const EarlySqlText = () => (
  <div className="relative h-full">
    <ViewLoading text="Loading…" />
    <textarea
      key={useShownSqlTab(({ id }) => id)}
      ref={openField}
      aria-label="SQL"
      data-sql
      value={useShownSqlTab(({ sql }) => sql)}
      onChange={({ target }) => takeText(target)}
      onKeyDown={takeKey}
      className="absolute inset-0 resize-none opacity-0"
    />
  </div>
)
