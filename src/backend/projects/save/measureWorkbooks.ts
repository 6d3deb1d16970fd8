/*
 * Adds up the size that worksheets take in a project file, and remembers each measured size for as
 * long as the process runs.
 */
import type { Services } from '@/backend/services'
import type { ProjectOptions } from '@/shared/projects/projectInspection'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

/** A large workbook takes seconds to read, and the dialog asks again with every checkbox. */
const workbookSizes = new Map<string, number>()

export const measureWorkbooks = async (
  { worksheetStore }: Services,
  worksheets: readonly WorksheetSummary[],
  { includeWorksheetSnapshots }: Pick<ProjectOptions, 'includeWorksheetSnapshots'>,
): Promise<number> => {
  let sum = 0
  for (const { id, updatedAt } of worksheets) {
    // A changed updatedAt or the other snapshot setting makes a new key, so an outdated size is
    // not found again.
    const key = `${id} ${updatedAt} ${includeWorksheetSnapshots}`
    const size =
      workbookSizes.get(key) ?? (await worksheetStore.measurePortable(id, includeWorksheetSnapshots))
    // Reached only after a successful measurement; a failing one rejects and leaves no entry.
    workbookSizes.set(key, size)
    sum += size
  }
  return sum
}
