/**
 * Holds the retail tables, indexes and views, along with two join fragments that the views share
 * with the saved queries. Each fragment starts at FROM, so the user puts a SELECT list before it
 * and must use its aliases oi, o, s and p, plus c for sold lines. This one ends in a WHERE clause:
 * more conditions need AND, and a further join can't be appended. Its joins go to primary keys, so
 * an order line yields one row at most.
 */
export const SOLD_LINES_SQL = `FROM OrderItems oi
INNER JOIN Orders o ON o.OrderID = oi.OrderID
INNER JOIN Stores s ON s.StoreID = o.StoreID
INNER JOIN Products p ON p.ProductID = oi.ProductID
INNER JOIN Customers c ON c.CustomerID = o.CustomerID
WHERE o.OrderStatus <> 'Cancelled'`

/**
 * Starts from the returns, so a line without one doesn't appear. Unlike the sold lines it keeps
 * cancelled orders, has no customer alias and ends in a join, so that a WHERE or GROUP BY can
 * follow directly.
 */
export const RETURNED_LINES_SQL = `FROM Returns r
INNER JOIN OrderItems oi ON oi.OrderItemID = r.OrderItemID
INNER JOIN Orders o ON o.OrderID = oi.OrderID
INNER JOIN Products p ON p.ProductID = oi.ProductID
INNER JOIN Stores s ON s.StoreID = o.StoreID`

/**
 * Tables come before the ones that refer to them, and the views come last. Dates are TEXT and have
 * to be ISO dates, because the queries cut the month out with SUBSTR and subtract days with
 * JULIANDAY. PromoCode is the one column that may be NULL. The semicolon after each fragment
 * belongs to the view, as the fragments carry none.
 */
export const SCHEMA = `
CREATE TABLE Stores (
  StoreID INTEGER PRIMARY KEY,
  StoreName TEXT NOT NULL,
  StoreFormat TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  SqFt INTEGER NOT NULL
);

CREATE TABLE Products (
  ProductID INTEGER PRIMARY KEY,
  SKU TEXT NOT NULL UNIQUE,
  ProductName TEXT NOT NULL,
  Category TEXT NOT NULL,
  Brand TEXT NOT NULL,
  UnitPrice REAL NOT NULL,
  UnitCost REAL NOT NULL,
  StockOnHand INTEGER NOT NULL
);

CREATE TABLE Customers (
  CustomerID INTEGER PRIMARY KEY,
  FullName TEXT NOT NULL,
  Segment TEXT NOT NULL,
  LoyaltyTier TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  SignupDate TEXT NOT NULL
);

CREATE TABLE Orders (
  OrderID INTEGER PRIMARY KEY,
  CustomerID INTEGER NOT NULL,
  StoreID INTEGER NOT NULL,
  OrderDate TEXT NOT NULL,
  Channel TEXT NOT NULL,
  PromoCode TEXT,
  Subtotal REAL NOT NULL,
  DiscountAmount REAL NOT NULL,
  TotalAmount REAL NOT NULL,
  OrderStatus TEXT NOT NULL,
  FOREIGN KEY (CustomerID) REFERENCES Customers(CustomerID),
  FOREIGN KEY (StoreID) REFERENCES Stores(StoreID)
);

CREATE TABLE OrderItems (
  OrderItemID INTEGER PRIMARY KEY,
  OrderID INTEGER NOT NULL,
  ProductID INTEGER NOT NULL,
  Quantity INTEGER NOT NULL,
  UnitPrice REAL NOT NULL,
  GrossMargin REAL NOT NULL,
  LineTotal REAL NOT NULL,
  FOREIGN KEY (OrderID) REFERENCES Orders(OrderID),
  FOREIGN KEY (ProductID) REFERENCES Products(ProductID)
);

CREATE TABLE Returns (
  ReturnID INTEGER PRIMARY KEY,
  OrderItemID INTEGER NOT NULL,
  ReturnDate TEXT NOT NULL,
  ReturnReason TEXT NOT NULL,
  RefundAmount REAL NOT NULL,
  Restockable INTEGER NOT NULL,
  FOREIGN KEY (OrderItemID) REFERENCES OrderItems(OrderItemID)
);

CREATE INDEX idx_Retail_Stores_State ON Stores(State);
CREATE INDEX idx_Retail_Orders_OrderDate ON Orders(OrderDate);
CREATE INDEX idx_Retail_Orders_StoreID ON Orders(StoreID);
CREATE INDEX idx_Retail_Orders_CustomerID ON Orders(CustomerID);
CREATE INDEX idx_Retail_OrderItems_OrderID ON OrderItems(OrderID);
CREATE INDEX idx_Retail_OrderItems_ProductID ON OrderItems(ProductID);
CREATE INDEX idx_Retail_Returns_OrderItemID ON Returns(OrderItemID);

CREATE VIEW vw_OmnichannelSales AS
SELECT
  o.OrderID, o.OrderDate, o.Channel,
  s.StoreName, s.State, s.Region,
  c.Segment, c.LoyaltyTier,
  p.Category, p.Brand,
  oi.Quantity, oi.GrossMargin, oi.LineTotal AS NetRevenue
${SOLD_LINES_SQL};

CREATE VIEW vw_ReturnLeakage AS
SELECT
  r.ReturnID, r.ReturnDate, r.ReturnReason, r.RefundAmount, r.Restockable,
  p.Category, p.Brand,
  o.Channel,
  s.State, s.Region
${RETURNED_LINES_SQL};`
