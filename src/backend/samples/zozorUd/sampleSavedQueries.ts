import { queriesOf } from '@/backend/samples/kit/queries'

/** Insights and dashboards refer to their columns by name. */
export const queries = queriesOf('', {
  'total-revenue': {
    name: 'Total Revenue',
    sql: `SELECT ROUND(SUM(TotalAmount), 2) AS [Total Revenue]
FROM Orders
WHERE Status <> 'Cancelled';`,
  },
  'active-customers': {
    name: 'Active Customers',
    sql: `SELECT COUNT(*) AS [Active Customers]
FROM Customers
WHERE AccountStatus = 'Active';`,
  },
  'total-orders': {
    name: 'Total Orders',
    sql: `SELECT COUNT(*) AS [Total Orders]
FROM Orders
WHERE Status <> 'Cancelled';`,
  },
  'us-customer-map': {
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
  'revenue-by-state': {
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
  'monthly-revenue': {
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
  'category-segment': {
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
  'revenue-breakdown': {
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
})
