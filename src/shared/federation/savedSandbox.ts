import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import { trimmed } from '@/shared/storedValues'
import type { FederationSessionUpdate } from './federationSession'
import type { FederationSource, FederationSourceSpec } from './federationSource'

export interface SavedSandboxSource {
  alias: string
  rowBudget: number
  source: FederationSource
  connectionName?: string
  engineType?: DataSourceType
  environment?: EnvironmentTag
}

/** The recipe of a federation session. It never holds rows. */
export interface SavedSandbox {
  id: string
  name: string
  description?: string
  sources: SavedSandboxSource[]
  isSample?: true
  createdAt: string
  updatedAt: string
  lastOpenedAt: string
}

export interface SavedSandboxInput {
  /** Absent: a new sandbox. */
  id?: string
  name: string
  description?: string
  sources: (Omit<SavedSandboxSource, 'source'> & { source: FederationSourceSpec })[]
  isSample?: boolean
}

/** A source of a saved sandbox that could not be staged again. */
export interface SandboxOpenWarning {
  alias: string
  connectionId: string
  connectionName?: string
  error: string
}

export interface SandboxOpenResult extends FederationSessionUpdate {
  sandbox: SavedSandbox
  warnings: SandboxOpenWarning[]
}

const SAFE_SANDBOX_ID_RE = /^[\w-]{3,80}$/

/** A sandbox's session runs under the sandbox's id, so the same ids are valid for both. */
export const sanitizeSandboxId = (candidate: string | undefined): string | undefined =>
  SAFE_SANDBOX_ID_RE.exec(trimmed(candidate))?.[0]
