import { setImmediate } from 'node:timers/promises'
import type { Services } from '@/backend/services'
import type { ProjectOptions } from '@/shared/projects/projectInspection'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { loadPortableWorkbook } from './buildPayload'

/** A large workbook takes seconds to read, and the dialog asks again with every checkbox. */
const workbookSizes = new Map<string, number>()

/** How much the workbook adds to the file. It's indented by three levels there. */
const measureWorkbook = (
  services: Services,
  { id, updatedAt }: WorksheetSummary,
  withSnapshots: boolean,
): number => {
  const key = `${id} ${updatedAt} ${withSnapshots}`
  const known = workbookSizes.get(key)
  if (known !== undefined) return known
  const measure = (worksheets: unknown[]) =>
    Buffer.byteLength(JSON.stringify({ payload: { worksheets } }, null, 2))
  const workbook = loadPortableWorkbook(services, id, withSnapshots)
  const size = workbook ? measure([workbook]) - measure([]) : 0
  workbookSizes.set(key, size)
  return size
}

export const measureWorkbooks = async (
  services: Services,
  worksheets: readonly WorksheetSummary[],
  { includeWorksheetSnapshots }: Pick<ProjectOptions, 'includeWorksheetSnapshots'>,
): Promise<number> => {
  let sum = 0
  for (const workbook of worksheets) {
    sum += measureWorkbook(services, workbook, includeWorksheetSnapshots)
    await setImmediate()
  }
  return sum
}
