/*
 * Opens workbooks and CSV files through the program and checks what becomes of them as tables.
 * Files are written to a fresh folder first, or come from the sample, and are then connected from
 * within the page through the same interface that the page itself uses. One test also measures
 * whether the program keeps answering during a long read, by asking small questions until the
 * connection is open.
 */
import { statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import ExcelJS from 'exceljs'
import { expect, test } from 'vitest'
import type {} from '@/frontend/shell/workbench'
import { ZOZORUD_CSV_CONNECTION_ID, ZOZORUD_EXCEL_CONNECTION_ID } from '@/shared/samples/zozorUdIds'
import { makeFolder } from './support/program'
import { shareWindow } from './support/window'

const { openWindow, openConnection } = shareWindow()

const makeLargeWorkbook = async (path: string) => {
  const workbook = new ExcelJS.Workbook()
  // The sum column holds a quarter of the index. The indexes 0 to 19,999 add up to 199,990,000, so
  // the query further down has to give 49,997,500.
  const rows = Array.from({ length: 20_000 }, (_, index) => [index, `Order ${index}`, index / 4])
  workbook.addWorksheet('Orders').addRows([['id', 'name', 'sum'], ...rows])
  // The names of this sheet and the next have no Latin letters. They come out as Table_1 and
  // Table_1_2, so the second also shows that equal names are kept apart.
  workbook.addWorksheet('Продажи').addRows([['a'], [1]])
  workbook.addWorksheet('Клиенты').addRows([['b'], [2]])
  await workbook.xlsx.writeFile(path)
}

test('the program answers while it reads a large workbook', async () => {
  const filePath = join(makeFolder(), 'orders.xlsx')
  await makeLargeWorkbook(filePath)
  // Guards the measurement: a file that turned out small would be read too quickly to tell
  // anything.
  expect(statSync(filePath).size).toBeGreaterThan(400_000)

  const page = await openWindow()
  const { tables, longestWait, reading, total } = await page.evaluate(async (filePath) => {
    const { connections, app, query } = window.workbench
    const { id } = await connections.save({ name: 'Orders', type: 'excel', filePath })
    let isOpen = false
    // Deliberately not awaited, so that the questions below run during the read. The flag is set
    // on failure too, or the loop would never end. The error itself surfaces where the promise is
    // awaited later.
    const opening = connections.connect(id).finally(() => {
      isOpen = true
    })
    const began = performance.now()
    let longestWait = 0
    while (!isOpen) {
      const asked = performance.now()
      await app.getBranding()
      longestWait = Math.max(longestWait, performance.now() - asked)
    }
    const reading = performance.now() - began
    const opened = await opening
    const result = await query.execute({ connectionId: id, sql: 'SELECT sum("sum") AS total FROM Orders' })
    return {
      tables: opened.ok
        ? opened.catalog.tables.map(({ name, rowCountEstimate }) => [name, rowCountEstimate])
        : opened,
      longestWait,
      reading,
      total: result.resultSets[0]?.rows,
    }
  }, filePath)
  expect(tables).toEqual([
    ['Orders', 20_000],
    ['Table_1', 1],
    ['Table_1_2', 1],
  ])
  expect(total).toEqual([{ total: 49_997_500 }])
  // A back end that reads by itself would answer once, at the end.
  expect(longestWait).toBeLessThan(reading / 2)
})

test("the sample's companions open", async () => {
  const page = await openWindow()
  const tables = await page.evaluate(
    async (ids) => {
      const { connections, samples } = window.workbench
      await samples.open('zozorud')
      const opened = await Promise.all(ids.map((id) => connections.connect(id)))
      // A failed connection puts its error in place of the table names, so the comparison shows
      // the reason.
      return opened.map((result) =>
        result.ok ? result.catalog.tables.map(({ name }) => name) : result.error,
      )
    },
    [ZOZORUD_EXCEL_CONNECTION_ID, ZOZORUD_CSV_CONNECTION_ID],
  )
  expect(tables).toEqual([['RegionalTargets', 'ProductTargets', 'ExecutiveScorecard'], ['regions']])
})

test('the Overview goes on telling which lines of a file were passed over', async () => {
  const filePath = join(makeFolder(), 'requests.csv')
  // The title line and the blank line stand before the real header, Area and Cost. The title has
  // to be reported without its trailing separator.
  writeFileSync(filePath, 'Requests of the town;\n\nArea;Cost\nNorth;5\nSouth;7\n')
  const page = await openConnection({ type: 'csv', filePath })
  const told = page.getByRole('article', { name: 'Database overview' }).getByRole('status')
  expect(await told.innerText()).toBe('Passed over as titles or totals in requests: Requests of the town')
})
