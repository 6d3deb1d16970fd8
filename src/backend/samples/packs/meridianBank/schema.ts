/**
 * Defines the tables, indexes and views of the loan database, and the state summary that serves
 * both as a view and as a saved query. Sharing one text keeps the two results identical. It must
 * be declared before the schema, whose template inserts it at load time, and its closing semicolon
 * also ends the CREATE VIEW statement there. Loans are placed by their own branch, so the
 * borrower's State plays no part. A state listed under two regions would give two rows, and a
 * branch state with no loans gives none.
 */
export const STATE_PORTFOLIO_SQL = `SELECT
  br.State,
  br.Region,
  COUNT(l.LoanID) AS LoanCount,
  ROUND(SUM(l.PrincipalAmount), 2) AS TotalPortfolio,
  ROUND(SUM(l.OutstandingBalance), 2) AS OutstandingBalance,
  ROUND(AVG(l.InterestRatePct), 2) AS AvgAprPct,
  ROUND(100.0 * SUM(l.IsDefaulted) / COUNT(l.LoanID), 2) AS DefaultRatePct
FROM Loans l
INNER JOIN Branches br ON br.BranchID = l.BranchID
GROUP BY br.State, br.Region
ORDER BY TotalPortfolio DESC;`

/**
 * Tables are created parents first: branches and products, then borrowers, then loans, then
 * payments, in line with the foreign keys. A loan stores its own BranchID beside the borrower's,
 * and the state view joins on the loan's. Dates are TEXT, and IsDefaulted is a number so that SUM
 * counts defaults when it holds 0 or 1. The indexes cover the foreign keys and the columns likely
 * to be filtered, such as state, tier and dates. The views store no totals and compute them when
 * read.
 */
export const SCHEMA = `
CREATE TABLE Branches (
  BranchID INTEGER PRIMARY KEY,
  BranchName TEXT NOT NULL,
  BranchType TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  ManagerName TEXT NOT NULL,
  DepositBaseM REAL NOT NULL
);

CREATE TABLE LoanProducts (
  ProductID INTEGER PRIMARY KEY,
  ProductCode TEXT NOT NULL UNIQUE,
  ProductName TEXT NOT NULL,
  LoanType TEXT NOT NULL,
  BaseAprPct REAL NOT NULL,
  CostOfFundsPct REAL NOT NULL,
  DefaultLossRatePct REAL NOT NULL,
  TermMonths INTEGER NOT NULL,
  MinCreditScore INTEGER NOT NULL,
  TargetVolumeM REAL NOT NULL
);

CREATE TABLE Borrowers (
  BorrowerID INTEGER PRIMARY KEY,
  BranchID INTEGER NOT NULL,
  FullName TEXT NOT NULL,
  CreditTier TEXT NOT NULL,
  RiskBand TEXT NOT NULL,
  CreditScore INTEGER NOT NULL,
  AnnualIncome REAL NOT NULL,
  State TEXT NOT NULL,
  Region TEXT NOT NULL,
  CustomerSince TEXT NOT NULL,
  FOREIGN KEY (BranchID) REFERENCES Branches(BranchID)
);

CREATE TABLE Loans (
  LoanID INTEGER PRIMARY KEY,
  BorrowerID INTEGER NOT NULL,
  BranchID INTEGER NOT NULL,
  ProductID INTEGER NOT NULL,
  OriginationDate TEXT NOT NULL,
  OriginationQuarter TEXT NOT NULL,
  PrincipalAmount REAL NOT NULL,
  InterestRatePct REAL NOT NULL,
  OutstandingBalance REAL NOT NULL,
  ExpectedLossAmount REAL NOT NULL,
  LoanStatus TEXT NOT NULL,
  IsDefaulted INTEGER NOT NULL DEFAULT 0,
  FOREIGN KEY (BorrowerID) REFERENCES Borrowers(BorrowerID),
  FOREIGN KEY (BranchID) REFERENCES Branches(BranchID),
  FOREIGN KEY (ProductID) REFERENCES LoanProducts(ProductID)
);

CREATE TABLE Payments (
  PaymentID INTEGER PRIMARY KEY,
  LoanID INTEGER NOT NULL,
  PaymentDate TEXT NOT NULL,
  PaymentAmount REAL NOT NULL,
  PrincipalPaid REAL NOT NULL,
  InterestPaid REAL NOT NULL,
  PaymentChannel TEXT NOT NULL,
  PaymentStatus TEXT NOT NULL,
  FOREIGN KEY (LoanID) REFERENCES Loans(LoanID)
);

CREATE INDEX idx_Meridian_Branches_State ON Branches(State);
CREATE INDEX idx_Meridian_Borrowers_Branch ON Borrowers(BranchID);
CREATE INDEX idx_Meridian_Borrowers_Tier ON Borrowers(CreditTier);
CREATE INDEX idx_Meridian_Loans_Borrower ON Loans(BorrowerID);
CREATE INDEX idx_Meridian_Loans_Branch ON Loans(BranchID);
CREATE INDEX idx_Meridian_Loans_Product ON Loans(ProductID);
CREATE INDEX idx_Meridian_Loans_OrigDate ON Loans(OriginationDate);
CREATE INDEX idx_Meridian_Payments_Loan ON Payments(LoanID);
CREATE INDEX idx_Meridian_Payments_Date ON Payments(PaymentDate);

CREATE VIEW vw_StateLoanPortfolio AS
${STATE_PORTFOLIO_SQL}

CREATE VIEW vw_ProductRiskSummary AS
SELECT
  p.LoanType,
  p.ProductName,
  b.CreditTier,
  COUNT(l.LoanID) AS LoanCount,
  ROUND(SUM(l.PrincipalAmount), 2) AS TotalFunded,
  ROUND(SUM(l.OutstandingBalance), 2) AS OutstandingBalance,
  SUM(l.IsDefaulted) AS DefaultCount,
  ROUND(100.0 * SUM(l.IsDefaulted) / COUNT(l.LoanID), 2) AS DefaultRatePct,
  ROUND(SUM(l.ExpectedLossAmount), 2) AS ExpectedLoss
FROM Loans l
INNER JOIN LoanProducts p ON p.ProductID = l.ProductID
INNER JOIN Borrowers b ON b.BorrowerID = l.BorrowerID
GROUP BY p.LoanType, p.ProductName, b.CreditTier
ORDER BY TotalFunded DESC;`
