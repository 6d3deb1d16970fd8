/*
 * Builds the sample database for real in a new folder before each test and reads it back through
 * better-sqlite3. One test pins the generated content down to single amounts, so a changed
 * formula, list or rounding in the generators can show up here. The others alter the finished file
 * as a user might, then insert into it or build over it, and look at what was filled in, kept,
 * replaced or rolled back.
 */
import Database from 'better-sqlite3'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { makeFolder } from '@/providers/sqlite/testing/testDatabase'
import { createSalesSqlite } from './createSalesSqlite'
import { makeOrders } from './makeOrders'

// The real function stays in place behind a spy, so the data is genuine unless a test overrides
// one call. The last test needs this to make a build fail halfway.
vi.mock(import('./makeOrders'), async (load) => {
  const actual = await load()
  return { ...actual, makeOrders: vi.fn(actual.makeOrders) }
})

let path: string

/**
 * Each call opens a connection of its own, which closes only when the test ends. It must therefore
 * be called inside a test, and a rebuild runs while earlier connections are still open.
 */
const open = () => {
  const database = new Database(path)
  onTestFinished(() => void database.close())
  return database
}
const read = (sql: string) => open().prepare(sql).raw().all()

beforeEach(() => {
  path = `${makeFolder()}/ZozorUD.sqlite`
  createSalesSqlite(path)
})

/**
 * Several counts follow from the generators. Order items are 400 * 3 + 1200 * 2 = 3600, every 18th
 * of 260 customers is inactive, which leaves 260 - 14 = 246, and every 11th of 1600 orders gets
 * the trigger's note, which makes 145.
 */
const ONE_VALUE: [fact: string, sql: string, value: string | number][] = [
  ['customers', 'SELECT COUNT(*) FROM Customers', 260],
  ['products', 'SELECT COUNT(*) FROM Products', 50],
  ['orders', 'SELECT COUNT(*) FROM Orders', 1600],
  ['order items', 'SELECT COUNT(*) FROM OrderItems', 3600],
  ['discontinued products sold', 'SELECT COUNT(*) FROM OrderItems WHERE ProductID IN (24, 48)', 144],
  ['orders with the default note', "SELECT COUNT(*) FROM Orders WHERE Notes = 'Standard order'", 145],
  ['active customers', 'SELECT COUNT(*) FROM vw_ActiveCustomers', 246],
  ['states', 'SELECT COUNT(*) FROM vw_StateSalesSummary', 38],
  ['revenue', 'SELECT ROUND(SUM(GrossRevenue), 2) FROM vw_MonthlyRevenue', 3987520.4],
  ['broken references', 'SELECT COUNT(*) FROM pragma_foreign_key_check', 0],
  ['version', 'PRAGMA user_version', 2],
  ['journal', 'PRAGMA journal_mode', 'wal'],
]

/**
 * The first order shows the whole chain: 2 * 403.99 + 4 * 442.99 + 1 * 481.99 = 3061.93, the tax
 * on it is 252.61, and the total is 3314.54. The product's stock of 31 comes from the update after
 * the inserts; the generator itself gave it 53.
 */
const ROWS: [fact: string, sql: string, rows: unknown[][]][] = [
  [
    'customers by segment',
    'SELECT Segment, COUNT(*) FROM Customers GROUP BY 1 ORDER BY 1',
    [
      ['Enterprise', 64],
      ['Mid-Market', 66],
      ['Public Sector', 65],
      ['SMB', 65],
    ],
  ],
  [
    'orders by status',
    'SELECT Status, COUNT(*) FROM Orders GROUP BY 1 ORDER BY 1',
    [
      ['Cancelled', 228],
      ['Fulfilled', 916],
      ['Pending', 228],
      ['Processing', 228],
    ],
  ],
  [
    'orders by region',
    'SELECT Region, COUNT(*) FROM Orders GROUP BY 1 ORDER BY 1',
    [
      ['APAC', 90],
      ['EMEA', 117],
      ['LATAM', 22],
      ['North America', 1371],
    ],
  ],
  [
    'items by discount',
    'SELECT DiscountPct, COUNT(*) FROM OrderItems GROUP BY 1 ORDER BY 1',
    [
      [0, 2983],
      [10, 450],
      [15, 167],
    ],
  ],
  [
    'a customer',
    'SELECT CompanyName, ContactName, Segment, City, CreatedAt, Latitude, Longitude FROM Customers LIMIT 1',
    [['Northstar Logistics #1', 'Liam Kowalski', 'Mid-Market', 'Seattle', '2023-06-04', 47.6228, -122.3898]],
  ],
  [
    'a product',
    'SELECT SKU, ProductName, UnitPrice, CostPrice, InStock FROM Products LIMIT 1',
    [['SKU-ANA-1001', 'Pulse BI v2.1', 102.99, 42.23, 31]],
  ],
  [
    'the first and the last order',
    'SELECT CustomerID, OrderDate, ShippedDate, TotalAmount, Notes FROM Orders WHERE OrderID IN (1, 1600)',
    [
      [1, '2024-01-03', '2024-01-06', 3314.54, 'Standard fulfillment'],
      [21, '2026-11-22', '2026-11-24', 1122.9, 'Enterprise priority fulfillment'],
    ],
  ],
  [
    'items of an order',
    'SELECT ProductID, Quantity FROM OrderItems WHERE OrderID = 1',
    [
      [8, 2],
      [21, 4],
      [34, 1],
    ],
  ],
]

test('the rows are the same on every machine', () => {
  // A single value is wrapped as one row with one column, the shape that raw() returns, so both
  // lists can be compared in one go and a failure names each fact that differs.
  const facts = [...ONE_VALUE.map(([fact, sql, value]) => [fact, sql, [[value]]] as const), ...ROWS]
  const found = facts.map(([fact, sql]) => [fact, read(sql)])
  expect(found).toEqual(facts.map(([fact, , rows]) => [fact, rows]))
})

test('a new order without a note gets one', () => {
  open().exec("INSERT INTO Orders VALUES (1601, 1, '2026-12-01', NULL, 'Pending', 'EMEA', 1, 0, 1, NULL)")
  expect(read('SELECT Notes FROM Orders WHERE OrderID = 1601')).toEqual([['Standard order']])
})

// Each case leaves something called Mine that has to survive. After a rename the table keeps its
// rows, but its indexes still have the sample's names and are dropped with them. The lower-case
// view checks that names are matched without regard to case and that the right kind of object is
// dropped.
test.each([
  {
    made: 'a table that refers to a sample table',
    sql: 'CREATE TABLE Mine(CustomerID REFERENCES Customers); INSERT INTO Mine VALUES (7)',
    rows: 1,
  },
  { made: 'another name for a sample table', sql: 'ALTER TABLE Customers RENAME TO Mine', rows: 260 },
  {
    made: 'a view in the place of a table',
    sql: 'ALTER TABLE OrderItems RENAME TO Mine; CREATE VIEW orderitems AS SELECT * FROM Mine',
    rows: 3600,
  },
])('a rebuild succeeds though the user made $made, and keeps what is his', ({ sql, rows }) => {
  open().exec(sql)
  createSalesSqlite(path)
  expect(read('SELECT COUNT(*) FROM Mine')).toEqual([[rows]])
  expect(read('SELECT (SELECT COUNT(*) FROM Customers), (SELECT COUNT(*) FROM OrderItems)')).toEqual([
    [260, 3600],
  ])
})

test('a rebuild that fails changes nothing', () => {
  // A successful rebuild would write the generated name again, so this mark proves that the old
  // rows are still there.
  open().exec("UPDATE Products SET ProductName = 'Mine' WHERE ProductID = 1")
  // The override holds for one call and must be set after beforeEach has built the file. By the
  // time it throws, the old tables have been dropped and created anew, so only a rollback can
  // bring them back.
  vi.mocked(makeOrders).mockImplementationOnce(() => {
    throw new Error('The disk is full.')
  })
  expect(() => createSalesSqlite(path)).toThrow('The disk is full.')
  expect(read('SELECT ProductName FROM Products LIMIT 1')).toEqual([['Mine']])
  expect(read('SELECT COUNT(*) FROM OrderItems')).toEqual([[3600]])
})
