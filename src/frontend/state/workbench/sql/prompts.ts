import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlSafetyAnalysis } from '@/shared/data/sqlSafetyAnalysis'
import type { SqlParameter, SqlParameterBinding } from '@/shared/sql/parameters/sqlParameter'

/** Both prompts of a run belong to one connection and never go on against another. */
interface RunPrompt {
  sql: string
  connectionId: string
  connectionName: string
  environment: EnvironmentTag
}

export interface ParameterPrompt extends RunPrompt {
  tabId: string
  dialect: SqlDialect
  parameters: SqlParameter[]
  /** By parameter key. */
  initialBindings: Record<string, SqlParameterBinding>
  onSubmit: (bindings: Record<string, SqlParameterBinding>) => void
}

export interface DestructivePrompt extends RunPrompt {
  /** Null when the statement could not be checked. */
  analysis: SqlSafetyAnalysis | null
  onConfirm: () => Promise<void>
}

/** A tab whose unsaved changes would be lost. */
export type DirtyTabEntry = Extract<
  WorkspaceTab,
  { kind: 'sql' | 'wizard' | 'insight' | 'table' | 'worksheet' }
>

export interface PendingTabClosePrompt {
  /** All tabs about to close, unsaved or not, in the order of the strip. */
  tabIds: string[]
  dirtyTabs: DirtyTabEntry[]
  /**
   * Of a change of connection that waits: true once all is saved or given up, false when the user stays or goes
   * to review a table. It drops the tabs itself if it succeeds, so an answer that gives them up closes none.
   */
  onAnswer?: (goesOn: boolean) => void
}
