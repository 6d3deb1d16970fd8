/**
 * Defines the tables, indexes, views and trigger of the sample database as one script. A rebuild
 * also reads it as text: dropSchema takes the word after "CREATE TABLE", "CREATE VIEW" and the
 * like as the name to drop, so each statement must start its line and have just one word between
 * CREATE and the name. The customer and state views exclude cancelled orders in the join
 * condition, not in WHERE, so customers without other orders still appear, with a sum of 0. The
 * trigger fills in missing notes after an insert, which the order generator relies on.
 */
export const SCHEMA = `
CREATE TABLE Customers (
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
);

CREATE TABLE Products (
  ProductID INTEGER PRIMARY KEY,
  SKU TEXT NOT NULL UNIQUE,
  ProductName TEXT NOT NULL,
  Category TEXT NOT NULL,
  UnitPrice REAL NOT NULL,
  CostPrice REAL NOT NULL,
  InStock INTEGER NOT NULL DEFAULT 100,
  Discontinued INTEGER NOT NULL DEFAULT 0
);

CREATE TABLE Orders (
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
);

CREATE TABLE OrderItems (
  OrderItemID INTEGER PRIMARY KEY,
  OrderID INTEGER NOT NULL,
  ProductID INTEGER NOT NULL,
  Quantity INTEGER NOT NULL,
  UnitPrice REAL NOT NULL,
  DiscountPct REAL NOT NULL DEFAULT 0,
  LineTotal REAL NOT NULL,
  FOREIGN KEY (OrderID) REFERENCES Orders(OrderID),
  FOREIGN KEY (ProductID) REFERENCES Products(ProductID)
);

CREATE INDEX idx_Customers_Region ON Customers(Region);
CREATE INDEX idx_Customers_State ON Customers(State);
CREATE INDEX idx_Customers_Country ON Customers(Country);
CREATE INDEX idx_Orders_CustomerID ON Orders(CustomerID);
CREATE INDEX idx_Orders_OrderDate ON Orders(OrderDate);
CREATE INDEX idx_Orders_Status ON Orders(Status);
CREATE INDEX idx_OrderItems_OrderID ON OrderItems(OrderID);
CREATE INDEX idx_OrderItems_ProductID ON OrderItems(ProductID);

CREATE VIEW vw_ActiveCustomers AS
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
  c.Country, c.Region, c.Latitude, c.Longitude, c.Segment;

CREATE VIEW vw_MonthlyRevenue AS
SELECT
  SUBSTR(OrderDate, 1, 7) AS RevenueMonth,
  Region,
  COUNT(OrderID) AS OrderCount,
  ROUND(SUM(Subtotal), 2) AS SubtotalRevenue,
  ROUND(SUM(TotalAmount), 2) AS GrossRevenue
FROM Orders
WHERE Status <> 'Cancelled'
GROUP BY SUBSTR(OrderDate, 1, 7), Region
ORDER BY RevenueMonth DESC, GrossRevenue DESC;

CREATE VIEW vw_StateSalesSummary AS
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
ORDER BY TotalRevenue DESC;

CREATE TRIGGER trg_Orders_DefaultNotes AFTER INSERT ON Orders
WHEN NEW.Notes IS NULL
BEGIN
  UPDATE Orders SET Notes = 'Standard order' WHERE OrderID = NEW.OrderID;
END;`
