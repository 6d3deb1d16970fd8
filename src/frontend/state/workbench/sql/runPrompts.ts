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
  /** Why even a harmless change is asked about here. */
  note?: string
  onConfirm: () => Promise<void>
}
