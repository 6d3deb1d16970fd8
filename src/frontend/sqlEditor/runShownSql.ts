import type { KeyboardEvent } from 'react'
import { matchShortcut } from '@/frontend/shell/menu/matchShortcut'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { isModalOpen } from '@/frontend/ui/overlay/layers'
import { isMac } from '@/frontend/ui/shortcut'
import { resolveSqlToExecute } from '@/shared/sql/editorText/resolveSqlToExecute'
import { useEditorSelection } from './useEditorSelection'

/** Runs the highlighted part of the text, else all of it. */
export const runShownSql = (): void => {
  const state = useWorkbenchStore.getState()
  const tab = shownSqlTab(state)
  const { sql, isSelection } = resolveSqlToExecute(tab.sql, useEditorSelection.getState().text)
  if (sql) void state.runSqlInTab(tab.id, isSelection ? sql : undefined)
}

/** Ahead of the code editor, which has an own use for some of these keys. */
export const runByKey = (event: KeyboardEvent): void => {
  const isRunKey = ['CmdOrCtrl+Enter', 'F5'].some((key) => matchShortcut(event, key, isMac))
  if (!isRunKey || isModalOpen()) return
  event.preventDefault()
  event.stopPropagation()
  if (!event.repeat) runShownSql()
}
