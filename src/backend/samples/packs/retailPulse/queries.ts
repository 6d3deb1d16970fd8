/*
 * Defines the five saved queries of the retail pack, keyed by the short id under which other
 * modules can pick one. Two of them build on the join fragments of the schema module, so they read
 * the same rows as its views. The other three write out their own joins, because they work by
 * order or need lines without a return as well.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { RETAIL_SLUG } from '@/backend/samples/packs/slugs'
import { RETURNED_LINES_SQL, SOLD_LINES_SQL } from './schema'

/**
 * A `canvas` text leaves out the rounding and the closing semicolon of its `sql`. The state query
 * joins no order lines, since each line would repeat the order's TotalAmount. In the monthly
 * health query the left join keeps unreturned lines in the divisor: 8 returns on 100 lines give
 * 8.0. It relies on at most one return for a line, as a second would repeat that line's margin.
 * NULLIF turns a zero divisor into NULL, and a month without returns reports 15.0 cycle days.
 */
export const queries = queriesOf(RETAIL_SLUG, {
  'net-revenue-drivers': {
    name: 'Net Revenue Root-Cause Dataset',
    sql: `
SELECT
  o.Channel, s.Region, p.Category, c.Segment, s.State, p.Brand, o.OrderDate, oi.Quantity,
  ROUND(oi.GrossMargin, 2) AS GrossMargin,
  ROUND(oi.LineTotal, 2) AS NetRevenue
${SOLD_LINES_SQL};`,
    canvas: `
SELECT
  o.Channel, s.Region, p.Category, c.Segment, s.State, p.Brand, o.OrderDate, oi.Quantity,
  oi.GrossMargin AS GrossMargin,
  oi.LineTotal AS NetRevenue
${SOLD_LINES_SQL}`,
  },
  'return-leakage': {
    name: 'Return Leakage by Reason & Category',
    sql: `
SELECT
  r.ReturnReason, p.Category, o.Channel, s.Region,
  COUNT(r.ReturnID) AS ReturnCount,
  ROUND(SUM(r.RefundAmount), 2) AS RefundAmount
${RETURNED_LINES_SQL}
GROUP BY r.ReturnReason, p.Category, o.Channel, s.Region
ORDER BY RefundAmount DESC;`,
    canvas: true,
  },
  /** Lines are summed for each order first; joined as they are, they would repeat its discount. */
  'monthly-revenue': {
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
  },
  'us-state-perf': {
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
  },
  'scorecard-kpis': {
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
  },
})
