import { findShortest } from './findShortest.mjs'
import { importSource } from './importSource.mjs'

const makeRows = () =>
  Array.from({ length: 100_000 }, (_, i) => ({
    customer: `Customer ${i % 5000}`,
    city: `City ${i % 300}`,
    amount: i * 1.37,
    at: new Date(Date.UTC(2026, 0, 1) - i * 700_000).toISOString(),
  }))

/**
 * Milliseconds for 100,000 rows to become a chart's series: by month and city, and by customer, largest first.
 * @param {string} folder
 */
export const benchCharts = async (folder) => {
  const { buildChartData } = await importSource('src/shared/insights/engine/chart/buildChartData.ts', folder)
  const rows = makeRows()
  const y = [{ field: 'amount' }]
  const byMonth = { x: { field: 'at', dateBucket: 'iso_month' }, color: { field: 'city' }, y }
  const byCustomer = { x: { field: 'customer' }, y, sortBy: { target: 'y', direction: 'desc', topN: 20 } }
  const measure = (/** @type {object} */ encoding) =>
    findShortest(() => {
      const began = performance.now()
      buildChartData(rows, encoding)
      return performance.now() - began
    })
  return { byMonth: await measure(byMonth), byCustomer: await measure(byCustomer) }
}
