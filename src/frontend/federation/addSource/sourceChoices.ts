import { useEffect, useState } from 'react'
import { formatTableName } from '@/frontend/federation/sourceLabels'
import { workbench } from '@/frontend/shell/workbench'
import { formatCount } from '@/shared/counts'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { FederationSource } from '@/shared/federation/federationSource'
import type { SavedQuery } from '@/shared/queries/savedQuery'

export type SourceKind = FederationSource['kind']

/** Something of a connection that can be staged. */
export interface SourceChoice {
  source: FederationSource
  /** Of a saved query, which may ask for values. */
  written?: { sql: string; dialect: SqlDialect }
  title: string
  detail: string
  /** What the filter looks through, in lower case. */
  searchText: string
}

type SourceChoices = Record<SourceKind, SourceChoice[]>

const describeTable = (connectionId: string, table: CatalogTable): SourceChoice => {
  const { schema, name, fullName, kind, columns, rowCountEstimate } = table
  const rows = rowCountEstimate === undefined ? '' : ` · ~${formatCount(rowCountEstimate)} rows`
  return {
    source: { kind: 'table', connectionId, schemaName: schema, tableName: name },
    title: formatTableName(schema, name),
    detail: `${kind === 'view' ? 'View' : 'Table'} · ${columns.length} cols${rows}`,
    searchText: [name, schema, fullName].join('\n').toLowerCase(),
  }
}

const describeQuery = ({ id, connectionId, name, sql }: SavedQuery, dialect: SqlDialect): SourceChoice => ({
  source: { kind: 'saved_query', connectionId, savedQueryId: id, savedQueryName: name },
  written: { sql, dialect },
  title: name,
  detail: sql.replace(/\s+/g, ' ').slice(0, 80),
  searchText: `${name}\n${sql}`.toLowerCase(),
})

interface Listing {
  connectionId: string | undefined
  choices: SourceChoices
  error?: string
}

const NO_CHOICES: SourceChoices = { table: [], saved_query: [] }
const NO_LISTING: Listing = { connectionId: undefined, choices: NO_CHOICES }

const listChoices = async (connectionId: string): Promise<Listing> => {
  try {
    const [{ tables, views, dialect }, queries] = await Promise.all([
      workbench.schema.getCatalog(connectionId),
      workbench.savedQueries.list(connectionId),
    ])
    const table = [...tables, ...views].map((table) => describeTable(connectionId, table))
    const saved_query = queries.map((query) => describeQuery(query, dialect))
    return { connectionId, choices: { table, saved_query } }
  } catch (failure) {
    const error = extractErrorMessage(failure) || 'Unable to load schema for this connection.'
    return { connectionId, choices: NO_CHOICES, error }
  }
}

export const useSourceChoices = (connectionId: string | undefined) => {
  const [listing, setListing] = useState(NO_LISTING)
  const isLoading = listing.connectionId !== connectionId
  useEffect(() => {
    if (!isLoading || !connectionId) return
    let isWanted = true
    void listChoices(connectionId).then((listed) => isWanted && setListing(listed))
    return () => {
      isWanted = false
    }
  }, [connectionId, isLoading])
  const reload = () => setListing(NO_LISTING)
  return { isLoading, reload, ...(isLoading ? NO_LISTING : listing) }
}
