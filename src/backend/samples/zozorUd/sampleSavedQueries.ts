import { makeSavedQuery } from '@/backend/samples/kit/queries'

/** Insights and dashboards refer to their columns by name. */
export const SAMPLE_QUERIES = {
  totalRevenue: makeSavedQuery({
    id: 'sample-sq-total-revenue',
    name: 'Total Revenue',
    sql: `SELECT ROUND(SUM(TotalAmount), 2) AS [Total Revenue]
FROM Orders
WHERE Status <> 'Cancelled';`,
  }),
  activeCustomers: makeSavedQuery({
    id: 'sample-sq-active-customers',
    name: 'Active Customers',
    sql: `SELECT COUNT(*) AS [Active Customers]
FROM Customers
WHERE AccountStatus = 'Active';`,
  }),
  totalOrders: makeSavedQuery({
    id: 'sample-sq-total-orders',
    name: 'Total Orders',
    sql: `SELECT COUNT(*) AS [Total Orders]
FROM Orders
WHERE Status <> 'Cancelled';`,
  }),
  usCustomerMap: makeSavedQuery({
    id: 'sample-sq-us-customer-map',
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
  }),
  revenueByState: makeSavedQuery({
    id: 'sample-sq-revenue-by-state',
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
  }),
  monthlyRevenue: makeSavedQuery({
    id: 'sample-sq-monthly-revenue',
    name: 'Monthly Revenue Trend',
    sql: `SELECT
  SUBSTR(OrderDate, 1, 7) AS Month,
  COUNT(OrderID) AS Orders,
  ROUND(SUM(TotalAmount), 2) AS Revenue
FROM Orders
WHERE Status <> 'Cancelled'
GROUP BY SUBSTR(OrderDate, 1, 7)
ORDER BY Month ASC;`,
  }),
  categorySegment: makeSavedQuery({
    id: 'sample-sq-category-segment',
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
  }),
  revenueBreakdown: makeSavedQuery({
    id: 'sample-sq-revenue-breakdown',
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
  }),
}
