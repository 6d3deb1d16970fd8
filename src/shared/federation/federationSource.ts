/** A table or view of another connection. */
export interface FederationTableSource {
  kind: 'table'
  connectionId: string
  schemaName?: string
  tableName: string
}

export interface FederationSavedQuerySource {
  kind: 'saved_query'
  connectionId: string
  /** Absent when the rows came from inline SQL. */
  savedQueryId?: string
  savedQueryName?: string
}

/** Where the rows of a staged source come from. */
export type FederationSource = FederationTableSource | FederationSavedQuerySource

/** A source as a request may name it: inline SQL takes the place of the saved query's own text. */
export type FederationSourceSpec =
  FederationTableSource | (FederationSavedQuerySource & { savedQuerySql?: string })
