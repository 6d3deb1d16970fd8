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

let typed = { tabId: '', end: 0 }

/** Where the editor goes on with a text that was begun before it came. */
export const findEarlyCursor = (tabId: string): number => (typed.tabId === tabId ? typed.end : 0)

const takeText = ({ value, selectionEnd }: HTMLTextAreaElement) => {
  const { id } = shownSqlTab(useWorkbenchStore.getState())
  typed = { tabId: id, end: selectionEnd }
  useWorkbenchStore.getState().updateSqlTabContent(id, value)
}

/** Unseen, it takes what is typed while the editor's code is loading, and the keys that run it. */
export const EarlySqlText = () => (
  <div className="relative h-full">
    <ViewLoading text="Loading…" />
    <textarea
      key={useShownSqlTab(({ id }) => id)}
      ref={focusEditor}
      aria-label="SQL"
      data-sql
      value={useShownSqlTab(({ sql }) => sql)}
      onChange={({ target }) => takeText(target)}
      onKeyDown={runByKey}
      className="absolute inset-0 resize-none opacity-0"
    />
  </div>
)
