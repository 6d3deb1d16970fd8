/*
 * Checks that a worksheet's tab takes on the name and marks of its workbook, and that the list of
 * saved worksheets is read again only when it would differ. Each row gives the state before,
 * whether it was dirty, the change, and the number of reads expected.
 */
import { expect, test } from 'vitest'
import { startWorkbench } from '@/frontend/state/testing/testWorkbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'

const budget: OpenWorkbook = {
  id: 'ws',
  schemaVersion: 1,
  connectionId: 'a',
  name: 'Budget',
  isDraft: false,
  activeSheetId: 's',
  sheets: [],
  createdAt: '',
  updatedAt: '',
}

test.each<[string, Partial<OpenWorkbook>, boolean, Partial<OpenWorkbook>, number]>([
  ['a saved worksheet is renamed', {}, false, { name: 'Plan' }, 1],
  ['a draft is renamed', { isDraft: true }, true, { name: 'Plan' }, 0],
  ['a draft is saved', { isDraft: true }, true, { isDraft: false }, 1],
  ['changes are saved', {}, true, {}, 1],
  ['nothing is new', {}, false, {}, 0],
])(
  'when %s, its tab follows and the saved list is read as often as needed',
  (_, before, dirty, after, reads) => {
    startWorkbench()
    let readCount = 0
    useWorkbenchStore.setState({
      activeConnectionId: 'a',
      workspaceTabs: [{ id: 'tab', kind: 'worksheet', title: 'Budget', worksheetId: 'ws', isDraft: true }],
      // Stands in for the real action and counts the calls.
      loadSavedWorksheets: async () => {
        readCount += 1
      },
    })
    // The first write sets up the earlier state, the second is the change under test. For 'changes
    // are saved' only the dirty mark goes from true to absent, which is worth one read; a renamed
    // draft isn't in the list and needs none.
    useWorksheetStore.setState({ workbooks: { ws: { ...budget, ...before } }, dirtyIds: { ws: dirty } })
    useWorksheetStore.setState({ workbooks: { ws: { ...budget, ...before, ...after } }, dirtyIds: {} })
    expect(readCount).toBe(reads)
    const { name, isDraft } = { ...budget, ...before, ...after }
    expect(useWorkbenchStore.getState().workspaceTabs).toMatchObject([{ title: name, isDraft, dirty: false }])
  },
)
