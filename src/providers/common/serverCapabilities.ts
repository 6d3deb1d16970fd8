/** What all database servers can do. */
export const SERVER_CAPABILITIES = {
  supportsSchemas: true,
  supportsViews: true,
  supportsStoredProcedures: true,
  supportsFunctions: true,
  supportsTriggers: true,
  supportsMultiResultSets: true,
  supportsTransactions: true,
  supportsCancel: true,
  supportsExplain: true,
  isReadOnly: false,
  isFileBased: false,
} as const
