/*
 * Finds the DDL of a table: from the catalog entry if it has one, otherwise by a request over the
 * active connection. A failed request yields an SQL comment as its text, so callers never wait for
 * ever on an error.
 */
import { useEffect, useState } from 'react'
import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { CatalogTable } from '@/shared/data/schemaCatalog'

/** Empty when the source has none, and undefined until that is known. */
export const useTableDdl = (table: CatalogTable): string | undefined => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const [fetched, setFetched] = useState<{ table: CatalogTable; ddl: string }>()

  useEffect(() => {
    if (table.ddl || !connectionId) return
    let isWanted = true
    const show = (ddl: string) => {
      if (isWanted) setFetched({ table, ddl })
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
  // An answer counts only for the table object it was fetched for; after a switch the result is
  // undefined until the new answer arrives.
  return fetched?.table === table ? fetched.ddl : undefined
}
