/*
 * Checks when createTransformReport sends, with fake timers in place of real pauses. Each test
 * feeds updates to a fresh report and compares the list of what was sent.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { createTransformReport } from './transformReport'

const restored: GridQueryTransform = {
  sorting: [],
  columnFilters: [{ id: 'name', value: 'ann' }],
  globalFilter: '',
  visibleColumnNames: ['id', 'name'],
}
/**
 * The spread keeps the same sorting and columnFilters arrays, so only the global filter counts as
 * changed.
 */
const typed = (globalFilter: string) => ({ ...restored, globalFilter })

beforeEach(() => {
  vi.useFakeTimers()
  // Vitest runs the returned function after each test.
  return () => vi.useRealTimers()
})

const start = () => {
  const sent: GridQueryTransform[] = []
  return { sent, report: createTransformReport(restored, (transform) => sent.push(transform)) }
}

test('typing is reported once, when it pauses', () => {
  const { sent, report } = start()
  report.update(typed('b'))
  vi.advanceTimersByTime(319)
  report.update(typed('bo'))
  // By now 638 ms have passed, but the second update began the pause again, so 1 ms is still to
  // go.
  vi.advanceTimersByTime(319)
  expect(sent).toEqual([])
  vi.advanceTimersByTime(1)
  expect(sent).toEqual([typed('bo')])
})

test('a sort, the last filter cleared and Enter are reported at once', () => {
  const { sent, report } = start()
  const sorted = { ...restored, sorting: [{ id: 'id', desc: true }] }
  const cleared = { ...sorted, columnFilters: [] }
  report.update(sorted)
  // No filter is left to wait for, so this goes out at once although the sorting is the same.
  report.update(cleared)
  report.update({ ...cleared, globalFilter: 'x' })
  report.flush()
  // Would bring a fourth report if flush had left the timer running.
  vi.runAllTimers()
  expect(sent).toEqual([sorted, cleared, { ...cleared, globalFilter: 'x' }])
})

test('what was restored, and columns hidden before any other change, are no news', () => {
  const { sent, report } = start()
  report.update(restored)
  // The visible columns alone don't mark a change, so even the flush below sends nothing.
  report.update({ ...restored, visibleColumnNames: ['id'] })
  report.flush()
  vi.runAllTimers()
  expect(sent).toEqual([])
})

test('a grid that goes away takes its waiting report along', () => {
  const { sent, report } = start()
  report.update(typed('b'))
  report.stop()
  vi.runAllTimers()
  expect(sent).toEqual([])
})
