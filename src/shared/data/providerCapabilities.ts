/*
 * Tells what a provider supports and which dialect it speaks. Checking `isFileBased` narrows the
 * type: a server has a default port, a file source its extensions.
 */
import type { SqlDialect } from './sqlDialect'

export type ProviderCapabilities = {
  supportsSchemas: boolean
  supportsViews: boolean
  supportsStoredProcedures: boolean
  supportsFunctions: boolean
  supportsTriggers: boolean
  supportsMultiResultSets: boolean
  supportsTransactions: boolean
  supportsCancel: boolean
  supportsExplain: boolean
  isReadOnly: boolean
  dialect: SqlDialect
} & (
  | { isFileBased: false; defaultPort: number }
  /** Extensions in lower case, without the dot. */
  | { isFileBased: true; fileExtensions: string[] }
)
