/*
 * Opens rows of a table as a worksheet, where the snapshot's fields override the defaults set
 * before it, such as name and sourceLabel, while its columns are cut down to name and type.
 */
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { GridSnapshotPayload } from '@/frontend/worksheets/gridSnapshotPayload'
import type { CatalogTable } from '@/shared/data/schemaCatalog'

export const openTableRowsInWorksheet = (
  { schema, name, fullName }: CatalogTable,
  snapshot: Required<Pick<GridSnapshotPayload, 'columns' | 'rows' | 'sortBy'>> & Partial<GridSnapshotPayload>,
): void =>
  void useWorkbenchStore.getState().openGridInWorksheet({
    sourceKind: 'table',
    sourceLabel: fullName,
    name: `${name} Worksheet`,
    sheetName: name,
    schema,
    tableName: name,
    ...snapshot,
    columns: snapshot.columns.map(({ name, dataType }) => ({ name, dataType })),
  })
