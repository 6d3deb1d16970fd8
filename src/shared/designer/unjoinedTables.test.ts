/*
 * Checks which tables are reported as unjoined when the sample sales graph loses joins or gains
 * conditions. The variants build on each other: one without its middle table, then the same joined
 * again, then that join turned into a cross join.
 */
import { expect, test } from 'vitest'
import { buildDefaultSalesWizardIr } from './buildDefaultSalesWizardIr'
import { addJoin, cycleJoinType, removeJoin, removeTable } from './graphEdits'
import type { QueryGraphIr } from './queryGraphIr'
import { salesCatalog } from './testing/salesCatalog'
import { describeUnjoinedTables } from './unjoinedTables'

const catalog = salesCatalog()
const sales = buildDefaultSalesWizardIr(catalog)!
const apart = removeTable(sales, 'tbl-orders')
const joinedAgain = addJoin(
  apart,
  { tableId: 'tbl-customers', columnName: 'CustomerID' },
  { tableId: 'tbl-orderitems', columnName: 'OrderID' },
)
/**
 * Four steps through JOIN_CYCLE lead from INNER to CROSS. The array only counts them.
 */
const crossed = Array.from({ length: 4 }).reduce<QueryGraphIr>(
  (ir) => cycleJoinType(ir, ir.joins[0]!.id),
  joinedAgain,
)
const where = (clause: string): QueryGraphIr => ({ ...apart, extraWhereClauses: [clause] })

// The largest group counts as the main one, and the first wins a tie: without joins three groups
// of one remain, so Customers goes unnamed. In the last case 'oi.Quantity' is a string, so the
// condition names only Customers.
test.each<[string, QueryGraphIr, string | undefined]>([
  ['all joined', sales, undefined],
  ['the middle table is gone', apart, "OrderItems isn't joined"],
  ['the first join is gone', removeJoin(sales, 'join-c-o'), "Customers isn't joined"],
  ['no join is left', { ...sales, joins: [] }, "Orders and OrderItems aren't joined"],
  ['joined again', joinedAgain, undefined],
  ['cross-joined on purpose', crossed, undefined],
  ['tied by a condition', where('"c".CustomerID + 1 = oi.OrderID'), undefined],
  ['tied by one that names no table', where('CompanyName = Quantity'), undefined],
  ['filtered only', where("c.Region = 'oi.Quantity' OR c.Region IS NULL"), "OrderItems isn't joined"],
])('%s', (_name, ir, text) => {
  expect(describeUnjoinedTables(ir, catalog)).toBe(text)
})
