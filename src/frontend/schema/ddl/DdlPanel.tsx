/*
 * Shows a table's DDL in a read-only section with a copy button. The text comes from the catalog
 * entry when that carries it, and is otherwise fetched over the active connection. While the text
 * is undefined the section shows a skeleton, and an empty text is listed as a placeholder
 * statement.
 */
import { useEffect, useState } from 'react'
import { CopyButton } from '@/frontend/common/CopyButton'
import { SqlListing } from '@/frontend/schema/SqlListing'
import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Skeleton } from '@/frontend/ui/Skeleton'
import type { CatalogTable } from '@/shared/data/schemaCatalog'

/** Empty when the source has none, and undefined until that is known. */
const useTableDdl = (table: CatalogTable): string | undefined => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const [fetched, setFetched] = useState<{ table: CatalogTable; ddlText: string }>()

  useEffect(() => {
    if (table.ddl || !connectionId) return
    // The cleanup clears this when the table or the connection changes or the panel goes away, so
    // a late answer for the earlier table is dropped.
    let isWanted = true
    const show = (ddlText: string) => {
      if (isWanted) setFetched({ table, ddlText })
    }
    workbench.schema
      .getTableDdl(connectionId, table.schema, table.name)
      .then(show, () => show('-- DDL unavailable for this object'))
    return () => {
      isWanted = false
    }
  }, [table, connectionId])

  if (table.ddl) return table.ddl
  if (!connectionId) return ''
  // Right after a switch the state still holds the previous table's text. Comparing the table
  // objects turns that into undefined, so the skeleton shows and not another table's DDL.
  return fetched?.table === table ? fetched.ddlText : undefined
}

const heights = { compact: 'max-h-36', full: 'max-h-105' }

/**
 * Only listed, never copied: the copy button gets the text itself, which is empty here.
 */
const placeholder = ({ fullName }: CatalogTable) =>
  `CREATE TABLE ${fullName} (\n  -- Schema columns loaded\n);`

interface DdlPanelProps {
  table: CatalogTable
  size: keyof typeof heights
}

export const DdlPanel = ({ table, size }: DdlPanelProps) => {
  const ddlText = useTableDdl(table)
  return (
    <section
      aria-label="DDL Preview"
      className="shrink-0 overflow-hidden rounded-lg border border-line bg-subtle"
    >
      <header className="flex h-9 items-center justify-between border-line border-b pr-1.5 pl-3">
        <h2 className="font-semibold text-secondary text-sm">DDL Preview (Read-Only)</h2>
        <CopyButton size="small" text={ddlText ?? ''} label="Copy DDL" what="DDL" />
      </header>
      {ddlText === undefined ? (
        <div className="grid gap-2 px-3 py-3.5">
          <Skeleton className="h-3 w-56" />
          <Skeleton className="ml-4 h-3 w-40" />
        </div>
      ) : (
        <SqlListing
          key={table.fullName}
          label="DDL"
          sql={ddlText || placeholder(table)}
          className={`px-3 py-2 ${heights[size]}`}
        />
      )}
    </section>
  )
}
