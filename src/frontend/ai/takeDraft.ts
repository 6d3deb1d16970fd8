import { showToast } from '@/frontend/shell/toasts'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { federationIdOf } from '@/shared/federation/federationConnectionId'

/** The database that a draft was written for. */
export interface DraftTarget {
  connectionId: string
  dialect: SqlDialect
}

/** Only text that is on the screen is replaced, and a sandbox's only by a draft for that sandbox. Nothing runs. */
export const insertDraft = (sql: string, target: DraftTarget): void => {
  const state = useWorkbenchStore.getState()
  const tab = shownSqlTab(state)
  const connectionId = federationIdOf(target.connectionId)
  if (state.activeView === 'sql' && tab.connectionId === connectionId) state.updateSqlTabContent(tab.id, sql)
  else state.createSqlTab('AI_Draft', sql, { connectionId })
  showToast('Inserted SQL draft into editor (never auto-executed)', 'success')
}

export const openDraftInWizard = (sql: string, target: DraftTarget): Promise<void> => {
  const { openSqlInWizard } = useWorkbenchStore.getState()
  const connectionId = federationIdOf(target.connectionId)
  return connectionId
    ? openSqlInWizard(sql, target.dialect, { connectionId, title: 'Brackwell' })
    : openSqlInWizard(sql)
}
