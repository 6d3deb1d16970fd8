import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { RETAIL_SLUG } from '@/backend/samples/packs/slugs'
import { RETURNED_LINES_SQL, SOLD_LINES_SQL } from './schema'

const id = itemIdsOf(RETAIL_SLUG).query

export const RETAIL_QUERIES = {
  revenueDrivers: makeSavedQuery({
    id: id('net-revenue-drivers'),
    name: 'Net Revenue Root-Cause Dataset',
    sql: `
SELECT
  o.Channel, s.Region, p.Category, c.Segment, s.State, p.Brand, o.OrderDate, oi.Quantity,
  ROUND(oi.GrossMargin, 2) AS GrossMargin,
  ROUND(oi.LineTotal, 2) AS NetRevenue
${SOLD_LINES_SQL};`,
    queryGraphIr: makeWizardIr({
      tables: [
        { name: 'OrderItems', alias: 'oi' },
        { name: 'Orders', alias: 'o' },
        { name: 'Stores', alias: 's' },
        { name: 'Products', alias: 'p' },
        { name: 'Customers', alias: 'c' },
      ],
      joins: [
        { source: 'oi.OrderID', target: 'o.OrderID' },
        { source: 'o.StoreID', target: 's.StoreID' },
        { source: 'oi.ProductID', target: 'p.ProductID' },
        { source: 'o.CustomerID', target: 'c.CustomerID' },
      ],
      columns: [
        'o.Channel',
        's.Region',
        'p.Category',
        'c.Segment',
        's.State',
        'p.Brand',
        'o.OrderDate',
        'oi.Quantity',
        { field: 'oi.GrossMargin', alias: 'GrossMargin' },
        { field: 'oi.LineTotal', alias: 'NetRevenue' },
        { field: 'o.OrderStatus', aggregate: 'WHERE', criteria: "<> 'Cancelled'", show: false },
      ],
    }),
  }),
  returnLeakage: makeSavedQuery({
    id: id('return-leakage'),
    name: 'Return Leakage by Reason & Category',
    sql: `
SELECT
  r.ReturnReason, p.Category, o.Channel, s.Region,
  COUNT(r.ReturnID) AS ReturnCount,
  ROUND(SUM(r.RefundAmount), 2) AS RefundAmount
${RETURNED_LINES_SQL}
GROUP BY r.ReturnReason, p.Category, o.Channel, s.Region
ORDER BY RefundAmount DESC;`,
    queryGraphIr: makeWizardIr({
      tables: [
        { name: 'Returns', alias: 'r' },
        { name: 'OrderItems', alias: 'oi' },
        { name: 'Orders', alias: 'o' },
        { name: 'Products', alias: 'p' },
        { name: 'Stores', alias: 's' },
      ],
      joins: [
        { source: 'r.OrderItemID', target: 'oi.OrderItemID' },
        { source: 'oi.OrderID', target: 'o.OrderID' },
        { source: 'oi.ProductID', target: 'p.ProductID' },
        { source: 'o.StoreID', target: 's.StoreID' },
      ],
      columns: [
        { field: 'r.ReturnReason', aggregate: 'GROUP_BY' },
        { field: 'p.Category', aggregate: 'GROUP_BY' },
        { field: 'o.Channel', aggregate: 'GROUP_BY' },
        { field: 's.Region', aggregate: 'GROUP_BY' },
        { field: 'r.ReturnID', aggregate: 'COUNT', alias: 'ReturnCount' },
        { expression: 'ROUND(SUM(r.RefundAmount), 2)', alias: 'RefundAmount', sort: 'DESC', sortOrder: 1 },
      ],
    }),
  }),
  /** Lines are summed for each order first; joined as they are, they would repeat its discount. */
  monthlyRevenue: makeSavedQuery({
    id: id('monthly-revenue'),
    name: 'Monthly Net Revenue & Promo Lift',
    sql: `
SELECT
  SUBSTR(o.OrderDate, 1, 7) AS Month,
  COUNT(o.OrderID) AS Orders,
  ROUND(SUM(oi.LineTotal), 2) AS NetRevenue,
  ROUND(SUM(oi.GrossMargin), 2) AS GrossMargin,
  ROUND(SUM(o.DiscountAmount), 2) AS Discounts
FROM Orders o
INNER JOIN (
  SELECT OrderID, SUM(LineTotal) AS LineTotal, SUM(GrossMargin) AS GrossMargin
  FROM OrderItems
  GROUP BY OrderID
) oi ON oi.OrderID = o.OrderID
WHERE o.OrderStatus <> 'Cancelled'
GROUP BY SUBSTR(o.OrderDate, 1, 7)
ORDER BY Month ASC;`,
  }),
  statePerformance: makeSavedQuery({
    id: id('us-state-perf'),
    name: 'US State Retail Performance',
    sql: `
SELECT
  s.State,
  s.Region,
  COUNT(DISTINCT o.OrderID) AS Orders,
  ROUND(SUM(o.TotalAmount), 2) AS Revenue,
  ROUND(AVG(o.TotalAmount), 2) AS AvgOrderValue
FROM Stores s
INNER JOIN Orders o ON o.StoreID = s.StoreID
WHERE o.OrderStatus <> 'Cancelled'
GROUP BY s.State, s.Region
ORDER BY Revenue DESC;`,
  }),
  monthlyHealth: makeSavedQuery({
    id: id('scorecard-kpis'),
    name: 'Monthly Margin & Return Health',
    sql: `
SELECT
  SUBSTR(o.OrderDate, 1, 7) || '-01' AS MonthDate,
  ROUND(100.0 * SUM(oi.GrossMargin) / NULLIF(SUM(oi.LineTotal), 0), 1) AS GrossMarginPct,
  ROUND(100.0 * COUNT(r.ReturnID) / NULLIF(COUNT(oi.OrderItemID), 0), 1) AS ReturnRatePct,
  ROUND(COALESCE(AVG(JULIANDAY(r.ReturnDate) - JULIANDAY(o.OrderDate)), 15.0), 1) AS ReturnCycleDays
FROM OrderItems oi
INNER JOIN Orders o ON o.OrderID = oi.OrderID
LEFT JOIN Returns r ON r.OrderItemID = oi.OrderItemID
WHERE o.OrderStatus <> 'Cancelled'
GROUP BY SUBSTR(o.OrderDate, 1, 7)
ORDER BY MonthDate ASC;`,
  }),
}
