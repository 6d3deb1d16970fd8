/*
 * Runs deletes against a workbench whose backend is a plain array, and checks what the grid shows
 * after each. The stub pages through that array, so a row that the grid failed to take in would be
 * missing from both pages.
 */
import { expect, test } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { catalogOf, startWorkbench, tableOf } from '@/frontend/state/testing/testWorkbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { deleteRow } from './deleteRow'
import { findWriteTarget } from './writeTarget'

const { getState: get } = useWorkbenchStore

test('after deletes, the page is full again and Next skips no row', async () => {
  stubLocalStorage()
  let rows = [1, 2, 3, 4, 5, 6].map((id) => ({ id }))
  const keyColumn = { name: 'id', dataType: 'int', nullable: false, isForeignKey: false, ordinalPosition: 1 }
  const People = { ...tableOf('People'), columns: [{ ...keyColumn, isPrimaryKey: true }] }
  startWorkbench({
    connections: { connect: (id) => ({ ok: true, catalog: { ...catalogOf(id), tables: [People] } }) },
    schema: {
      // Also answers the request for a single row: with a limit of 1, page 3 is the third row.
      previewTable: ({ connectionId, page = 1, limit = 0 }) => {
        const shown = rows.slice((page - 1) * limit, page * limit)
        const truncated = rows.length > page * limit
        const resultSets = [
          { columns: [], rows: shown, rowCount: shown.length, truncated, totalRowCountEstimate: rows.length },
        ]
        return {
          queryId: '',
          connectionId,
          sql: '',
          dialect: 'sqlite',
          resultSets,
          executionTimeMs: 1,
          executedAt: '',
        }
      },
      deleteRow: ({ primaryKeyValues }) => {
        rows = rows.filter(({ id }) => id !== primaryKeyValues.id)
        return { ok: true, rowsAffected: 1, sqlPreview: '' }
      },
    },
  })
  await get().connectToProfile('a')
  await get().openTableGrid(People, 3)
  const remove = (id: number) => deleteRow(findWriteTarget('People') ?? expect.unreachable(), { id })
  // The ids on the current page, then the estimated total, which has to fall with each delete.
  const shown = () => {
    const [page] = get().gridResult?.resultSets ?? []
    return [page?.rows.map(({ id }) => id), page?.totalRowCountEstimate]
  }

  // The page starts as 1, 2, 3. Deleting 1 brings in 4, and deleting 3 brings in 5.
  await remove(1)
  await remove(3)
  expect(shown()).toEqual([[2, 4, 5], 4])
  await get().setGridPage(2)
  // Row 6 alone is left for the second page: 4 and 5 have moved to the first and don't show twice.
  expect(shown()).toEqual([[6], 4])
  await get().setGridPage(1)
  // Takes in 6, the last row there is.
  await remove(2)
  expect(shown()).toEqual([[4, 5, 6], 3])
  // No row is left to move up, so the page stays short.
  await remove(4)
  expect(shown()).toEqual([[5, 6], 2])
})
