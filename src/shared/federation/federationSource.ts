import { trimmed, withoutAbsent } from '@/shared/storedValues'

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

/** Keeps only the fields that tell where the rows come from, without blank names. */
export const toFederationSource = (spec: FederationSourceSpec): FederationSource => {
  const connectionId = trimmed(spec.connectionId)
  const named = (name: string | undefined) => trimmed(name) || undefined
  return withoutAbsent<FederationSource>(
    spec.kind === 'saved_query'
      ? {
          connectionId,
          kind: 'saved_query',
          savedQueryId: named(spec.savedQueryId),
          savedQueryName: named(spec.savedQueryName),
        }
      : {
          connectionId,
          kind: 'table',
          schemaName: named(spec.schemaName),
          tableName: trimmed(spec.tableName),
        },
  )
}

/** Empty for inline SQL. */
export const nameOfSource = (source: FederationSource): string =>
  trimmed(source.kind === 'saved_query' ? source.savedQueryName : source.tableName)
