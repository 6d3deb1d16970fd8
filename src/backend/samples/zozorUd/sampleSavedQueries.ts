import type { SavedQueryInput } from '@/shared/queries/savedQuery'

/** Insights and dashboards refer to the queries by these, and to their columns by name. */
export const SAMPLE_SAVED_QUERY_IDS = {
  totalRevenue: 'sample-sq-total-revenue',
  activeCustomers: 'sample-sq-active-customers',
  totalOrders: 'sample-sq-total-orders',
  usCustomerMap: 'sample-sq-us-customer-map',
  revenueByState: 'sample-sq-revenue-by-state',
  monthlyRevenue: 'sample-sq-monthly-revenue',
  categorySegment: 'sample-sq-category-segment',
  revenueBreakdown: 'sample-sq-revenue-breakdown',
} as const

type SampleQuery = Required<Pick<SavedQueryInput, 'id' | 'name' | 'sql'>>

const SAMPLE_QUERIES: readonly SampleQuery[] = [
  {
    id: SAMPLE_SAVED_QUERY_IDS.totalRevenue,
    name: 'Total Revenue',
    sql: `SELECT ROUND(SUM(TotalAmount), 2) AS [Total Revenue]
FROM Orders
WHERE Status <> 'Cancelled';`,
  },
  {
    id: SAMPLE_SAVED_QUERY_IDS.activeCustomers,
    name: 'Active Customers',
    sql: `SELECT COUNT(*) AS [Active Customers]
FROM Customers
WHERE AccountStatus = 'Active';`,
  },
  {
    id: SAMPLE_SAVED_QUERY_IDS.totalOrders,
    name: 'Total Orders',
    sql: `SELECT COUNT(*) AS [Total Orders]
FROM Orders
WHERE Status <> 'Cancelled';`,
  },
  {
    id: SAMPLE_SAVED_QUERY_IDS.usCustomerMap,
    name: 'US Customer Locations',
    sql: `SELECT
  c.CompanyName,
  c.City,
  c.State,
  c.Country,
  c.Segment,
  c.Latitude,
  c.Longitude,
  COUNT(o.OrderID) AS OrderCount,
  ROUND(COALESCE(SUM(o.TotalAmount), 0), 2) AS LifetimeRevenue
FROM Customers c
LEFT JOIN Orders o ON o.CustomerID = c.CustomerID AND o.Status <> 'Cancelled'
WHERE c.Country = 'United States'
GROUP BY c.CustomerID, c.CompanyName, c.City, c.State, c.Country, c.Segment, c.Latitude, c.Longitude
ORDER BY LifetimeRevenue DESC;`,
  },
  {
    id: SAMPLE_SAVED_QUERY_IDS.revenueByState,
    name: 'Revenue by US State',
    sql: `SELECT
  c.State,
  COUNT(DISTINCT c.CustomerID) AS Customers,
  COUNT(o.OrderID) AS Orders,
  ROUND(SUM(o.TotalAmount), 2) AS Revenue
FROM Customers c
INNER JOIN Orders o ON o.CustomerID = c.CustomerID
WHERE c.Country = 'United States' AND o.Status <> 'Cancelled'
GROUP BY c.State
ORDER BY Revenue DESC;`,
  },
  {
    id: SAMPLE_SAVED_QUERY_IDS.monthlyRevenue,
    name: 'Monthly Revenue Trend',
    sql: `SELECT
  SUBSTR(OrderDate, 1, 7) AS Month,
  COUNT(OrderID) AS Orders,
  ROUND(SUM(TotalAmount), 2) AS Revenue
FROM Orders
WHERE Status <> 'Cancelled'
GROUP BY SUBSTR(OrderDate, 1, 7)
ORDER BY Month ASC;`,
  },
  {
    id: SAMPLE_SAVED_QUERY_IDS.categorySegment,
    name: 'Revenue by Category & Segment',
    sql: `SELECT
  p.Category,
  c.Segment,
  SUM(oi.Quantity) AS UnitsSold,
  ROUND(SUM(oi.LineTotal), 2) AS Revenue
FROM OrderItems oi
INNER JOIN Orders o ON o.OrderID = oi.OrderID
INNER JOIN Products p ON p.ProductID = oi.ProductID
INNER JOIN Customers c ON c.CustomerID = o.CustomerID
WHERE o.Status <> 'Cancelled'
GROUP BY p.Category, c.Segment
ORDER BY Revenue DESC;`,
  },
  {
    id: SAMPLE_SAVED_QUERY_IDS.revenueBreakdown,
    name: 'Revenue Root-Cause Dataset',
    sql: `SELECT
  c.Region,
  c.Country,
  c.State,
  c.Segment,
  p.Category,
  p.ProductName,
  o.OrderDate,
  oi.Quantity,
  oi.LineTotal
FROM OrderItems oi
INNER JOIN Orders o ON o.OrderID = oi.OrderID
INNER JOIN Products p ON p.ProductID = oi.ProductID
INNER JOIN Customers c ON c.CustomerID = o.CustomerID
WHERE o.Status <> 'Cancelled';`,
  },
]

export const buildSampleSavedQueries = (connectionId: string) =>
  SAMPLE_QUERIES.map((query) => ({ ...query, connectionId, kind: 'sql' as const }))
