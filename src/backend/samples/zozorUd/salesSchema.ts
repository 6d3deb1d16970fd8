interface SchemaObject {
  type: 'TABLE' | 'INDEX' | 'VIEW' | 'TRIGGER'
  name: string
  /** What follows the name in its CREATE statement. */
  definition: string
}

const index = (table: string, column: string): SchemaObject => ({
  type: 'INDEX',
  name: `idx_${table}_${column}`,
  definition: `ON ${table}(${column})`,
})

/** In the order in which they can be created. */
export const SALES_SCHEMA: readonly SchemaObject[] = [
  {
    type: 'TABLE',
    name: 'Customers',
    definition: `(
  CustomerID INTEGER PRIMARY KEY,
  CompanyName TEXT NOT NULL,
  ContactName TEXT NOT NULL,
  Email TEXT NOT NULL UNIQUE,
  City TEXT NOT NULL,
  State TEXT,
  PostalCode TEXT,
  Country TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  Segment TEXT NOT NULL,
  AccountStatus TEXT NOT NULL DEFAULT 'Active',
  CreatedAt TEXT NOT NULL
)`,
  },
  {
    type: 'TABLE',
    name: 'Products',
    definition: `(
  ProductID INTEGER PRIMARY KEY,
  SKU TEXT NOT NULL UNIQUE,
  ProductName TEXT NOT NULL,
  Category TEXT NOT NULL,
  UnitPrice REAL NOT NULL,
  CostPrice REAL NOT NULL,
  InStock INTEGER NOT NULL DEFAULT 100,
  Discontinued INTEGER NOT NULL DEFAULT 0
)`,
  },
  {
    type: 'TABLE',
    name: 'Orders',
    definition: `(
  OrderID INTEGER PRIMARY KEY,
  CustomerID INTEGER NOT NULL,
  OrderDate TEXT NOT NULL,
  ShippedDate TEXT,
  Status TEXT NOT NULL,
  Region TEXT NOT NULL,
  Subtotal REAL NOT NULL,
  TaxAmount REAL NOT NULL,
  TotalAmount REAL NOT NULL,
  Notes TEXT,
  FOREIGN KEY (CustomerID) REFERENCES Customers(CustomerID)
)`,
  },
  {
    type: 'TABLE',
    name: 'OrderItems',
    definition: `(
  OrderItemID INTEGER PRIMARY KEY,
  OrderID INTEGER NOT NULL,
  ProductID INTEGER NOT NULL,
  Quantity INTEGER NOT NULL,
  UnitPrice REAL NOT NULL,
  DiscountPct REAL NOT NULL DEFAULT 0,
  LineTotal REAL NOT NULL,
  FOREIGN KEY (OrderID) REFERENCES Orders(OrderID),
  FOREIGN KEY (ProductID) REFERENCES Products(ProductID)
)`,
  },
  index('Customers', 'Region'),
  index('Customers', 'State'),
  index('Customers', 'Country'),
  index('Orders', 'CustomerID'),
  index('Orders', 'OrderDate'),
  index('Orders', 'Status'),
  index('OrderItems', 'OrderID'),
  index('OrderItems', 'ProductID'),
  {
    type: 'VIEW',
    name: 'vw_ActiveCustomers',
    definition: `AS
SELECT
  c.CustomerID,
  c.CompanyName,
  c.ContactName,
  c.City,
  c.State,
  c.Country,
  c.Region,
  c.Latitude,
  c.Longitude,
  c.Segment,
  COUNT(o.OrderID) AS OrderCount,
  ROUND(COALESCE(SUM(o.TotalAmount), 0), 2) AS LifetimeSpend
FROM Customers c
LEFT JOIN Orders o ON o.CustomerID = c.CustomerID AND o.Status <> 'Cancelled'
WHERE c.AccountStatus = 'Active'
GROUP BY
  c.CustomerID, c.CompanyName, c.ContactName, c.City, c.State,
  c.Country, c.Region, c.Latitude, c.Longitude, c.Segment`,
  },
  {
    type: 'VIEW',
    name: 'vw_MonthlyRevenue',
    definition: `AS
SELECT
  SUBSTR(OrderDate, 1, 7) AS RevenueMonth,
  Region,
  COUNT(OrderID) AS OrderCount,
  ROUND(SUM(Subtotal), 2) AS SubtotalRevenue,
  ROUND(SUM(TotalAmount), 2) AS GrossRevenue
FROM Orders
WHERE Status <> 'Cancelled'
GROUP BY SUBSTR(OrderDate, 1, 7), Region
ORDER BY RevenueMonth DESC, GrossRevenue DESC`,
  },
  {
    type: 'VIEW',
    name: 'vw_StateSalesSummary',
    definition: `AS
SELECT
  c.State,
  c.Country,
  COUNT(DISTINCT c.CustomerID) AS CustomerCount,
  COUNT(o.OrderID) AS OrderCount,
  ROUND(COALESCE(SUM(o.TotalAmount), 0), 2) AS TotalRevenue,
  ROUND(COALESCE(AVG(o.TotalAmount), 0), 2) AS AvgOrderValue
FROM Customers c
LEFT JOIN Orders o ON o.CustomerID = c.CustomerID AND o.Status <> 'Cancelled'
WHERE c.Country = 'United States' AND c.State IS NOT NULL
GROUP BY c.State, c.Country
ORDER BY TotalRevenue DESC`,
  },
  {
    type: 'TRIGGER',
    name: 'trg_Orders_DefaultNotes',
    definition: `AFTER INSERT ON Orders
WHEN NEW.Notes IS NULL
BEGIN
  UPDATE Orders SET Notes = 'Standard order' WHERE OrderID = NEW.OrderID;
END`,
  },
]
