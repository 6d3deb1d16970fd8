/*
 * Measures how long the event loop stays blocked while large projects are saved, previewed,
 * inspected and imported, and fails if one stretch takes a fifth of the whole or more. Both tests
 * fill the stores, then pass one operation after another to the same measuring function. The order
 * counts: the save writes the file that the inspection and the import then read.
 */
import { isDeepStrictEqual } from 'node:util'
import { expect, test } from 'vitest'
import { validateWorkbook } from '@/backend/projects/read/readRecords'
import { QUERY, SERVER, startProjects, WORKBOOK } from '@/backend/projects/testing/testProjects'
import { isolateStorage } from '@/backend/testing/isolateStorage'

isolateStorage()

/** The longest time in which nothing else could be done, as a share of the whole. */
const findLongestHalt = async (work: () => Promise<unknown>): Promise<number> => {
  const start = performance.now()
  let last = start
  let longest = 0
  // The timer can only fire while the event loop is free, so the gap between two looks is time in
  // which nothing else was answered.
  const look = () => {
    longest = Math.max(longest, performance.now() - last)
    last = performance.now()
  }
  const timer = setInterval(look, 1)
  await work()
  // Counts the stretch after the last tick. If the work blocked from start to end, this is the
  // only look, and the share comes out as about 1.
  look()
  clearInterval(timer)
  // A halt of 30 ms in work of 300 ms gives 0.1. A share depends less on the speed of the machine
  // than a time would.
  return longest / (last - start)
}

test('others are answered while a large worksheet is saved in a project, looked at and imported whole', async () => {
  const { services, workbench, save, filePath } = startProjects()
  const { worksheetStore } = services
  await services.connectionStore.save(SERVER)
  // Two columns of 50,000 rows: the value 5 lands in "2:1", since 5 >> 1 is 2 and 5 & 1 is 1.
  const cells = Object.fromEntries(
    Array.from({ length: 100_000 }, (_, value) => [
      `${value >> 1}:${value & 1}`,
      { value: { kind: 'number', value } },
    ]),
  )
  await worksheetStore.save(validateWorkbook({ ...WORKBOOK, sheets: [{ cells }] }, 0), 'w')

  expect(await findLongestHalt(save)).toBeLessThan(0.2)
  expect(await findLongestHalt(() => workbench.project.inspectFile(filePath))).toBeLessThan(0.2)
  const bringIn = () => workbench.project.importProject({ filePath, conflictMode: 'copy' })
  expect(await findLongestHalt(bringIn)).toBeLessThan(0.2)

  // The import makes a copy, so "w" is still there and has to be left out to find the new one.
  const [copy] = (await worksheetStore.list()).filter(({ id }) => id !== 'w')
  const imported = await worksheetStore.get(copy?.id ?? '')
  expect(isDeepStrictEqual(imported?.sheets[0]?.cells, cells)).toBe(true)
})

test('so they are while it holds thousands of long queries', async () => {
  const { services, workbench, save, filePath } = startProjects()
  await services.connectionStore.save(SERVER)
  const sql = 'SELECT "a"\n'.repeat(500)
  const ids = Array.from({ length: 2000 }, (_, at) => `q${at}`)
  await services.savedQueryStore.saveAll(ids.map((id) => ({ ...QUERY, id, sql })))

  const { project } = workbench
  expect(await findLongestHalt(save)).toBeLessThan(0.2)
  expect(await findLongestHalt(() => project.exportPreview({}))).toBeLessThan(0.2)
  expect(await findLongestHalt(() => project.inspectFile(filePath))).toBeLessThan(0.2)
  const bringIn = () => project.importProject({ filePath, conflictMode: 'copy' })
  expect(await findLongestHalt(bringIn)).toBeLessThan(0.2)
  const listed = await services.savedQueryStore.summarize()
  // The originals stay beside their copies, which makes 4000.
  expect(listed).toHaveLength(2 * ids.length)
})
