import type { CatalogTable } from '@/shared/data/schemaCatalog'

type Find = (connectionId: string, fullName: string) => CatalogTable | undefined

let findInWorkbench: Find | undefined

/** The workbench passes in its catalog: the stores that read tables can't import the workbench. */
export const findTablesWith = (find: Find): void => {
  findInWorkbench = find
}

/** The table as the schema describes it, while its connection is in front. */
export const findKnownTable: Find = (connectionId, fullName) => findInWorkbench?.(connectionId, fullName)
