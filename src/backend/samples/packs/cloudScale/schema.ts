/**
 * Defines the tables, indexes and views of the SaaS database, together with two join fragments
 * that the saved queries share with the views. Each fragment runs from FROM to WHERE, so a user
 * puts its own SELECT list in front and may add grouping behind. The aliases inside them are part
 * of the contract, as the SELECT lists refer to s, a, p and i.
 */
export const ACTIVE_SUBSCRIPTIONS_SQL = `FROM Subscriptions s
INNER JOIN Accounts a ON a.AccountID = s.AccountID
INNER JOIN Plans p ON p.PlanID = s.PlanID
WHERE s.Status = 'Active'`

/**
 * An invoice has no plan of its own and reaches it through its subscription. The fragment ends in
 * its WHERE clause without a semicolon, so GROUP BY can follow directly, and a further condition
 * would have to start with AND.
 */
export const PAID_INVOICES_SQL = `FROM Invoices i
INNER JOIN Subscriptions s ON s.SubscriptionID = i.SubscriptionID
INNER JOIN Plans p ON p.PlanID = s.PlanID
WHERE i.Status = 'Paid'`

/**
 * Tables come before those that refer to them, and the views come last. Dates are kept as ISO
 * text, which sorts in calendar order and lets the queries cut out year and month by position.
 * InvoiceMonth and InvoiceQuarter repeat what InvoiceDate says, so that grouping needs no date
 * arithmetic; whoever writes an invoice has to fill all three consistently.
 */
export const SCHEMA = `
CREATE TABLE Plans (
  PlanID INTEGER PRIMARY KEY,
  PlanName TEXT NOT NULL UNIQUE,
  BillingCycle TEXT NOT NULL,
  BaseMRR REAL NOT NULL,
  SeatPrice REAL NOT NULL,
  IncludedSeats INTEGER NOT NULL
);

CREATE TABLE Accounts (
  AccountID INTEGER PRIMARY KEY,
  CompanyName TEXT NOT NULL,
  Industry TEXT NOT NULL,
  Segment TEXT NOT NULL,
  Region TEXT NOT NULL,
  Country TEXT NOT NULL,
  AcquisitionChannel TEXT NOT NULL,
  SignupDate TEXT NOT NULL,
  HealthScore INTEGER NOT NULL
);

CREATE TABLE Subscriptions (
  SubscriptionID INTEGER PRIMARY KEY,
  AccountID INTEGER NOT NULL,
  PlanID INTEGER NOT NULL,
  StartDate TEXT NOT NULL,
  RenewalDate TEXT NOT NULL,
  Seats INTEGER NOT NULL,
  CurrentMRR REAL NOT NULL,
  AnnualARR REAL NOT NULL,
  Status TEXT NOT NULL,
  ChurnReason TEXT NOT NULL,
  FOREIGN KEY (AccountID) REFERENCES Accounts(AccountID),
  FOREIGN KEY (PlanID) REFERENCES Plans(PlanID)
);

CREATE TABLE Invoices (
  InvoiceID INTEGER PRIMARY KEY,
  SubscriptionID INTEGER NOT NULL,
  AccountID INTEGER NOT NULL,
  InvoiceDate TEXT NOT NULL,
  InvoiceMonth TEXT NOT NULL,
  InvoiceQuarter TEXT NOT NULL,
  InvoiceType TEXT NOT NULL,
  Amount REAL NOT NULL,
  Status TEXT NOT NULL,
  FOREIGN KEY (SubscriptionID) REFERENCES Subscriptions(SubscriptionID),
  FOREIGN KEY (AccountID) REFERENCES Accounts(AccountID)
);

CREATE TABLE SupportTickets (
  TicketID INTEGER PRIMARY KEY,
  AccountID INTEGER NOT NULL,
  CreatedDate TEXT NOT NULL,
  Severity TEXT NOT NULL,
  Topic TEXT NOT NULL,
  ResolutionHours REAL NOT NULL,
  CSATScore REAL NOT NULL,
  FOREIGN KEY (AccountID) REFERENCES Accounts(AccountID)
);

CREATE INDEX idx_Saas_Accounts_Region ON Accounts(Region);
CREATE INDEX idx_Saas_Subs_AccountID ON Subscriptions(AccountID);
CREATE INDEX idx_Saas_Subs_PlanID ON Subscriptions(PlanID);
CREATE INDEX idx_Saas_Invoices_Date ON Invoices(InvoiceDate);
CREATE INDEX idx_Saas_Invoices_SubID ON Invoices(SubscriptionID);
CREATE INDEX idx_Saas_Tickets_AccountID ON SupportTickets(AccountID);

CREATE VIEW vw_ActiveArrBreakdown AS
SELECT
  s.SubscriptionID, p.PlanName,
  a.Segment, a.Region, a.AcquisitionChannel, a.Industry,
  s.Seats, s.CurrentMRR, s.AnnualARR
${ACTIVE_SUBSCRIPTIONS_SQL};

CREATE VIEW vw_MonthlyMrrRevenue AS
SELECT
  i.InvoiceMonth,
  i.InvoiceQuarter,
  p.PlanName,
  COUNT(i.InvoiceID) AS InvoiceCount,
  ROUND(SUM(i.Amount), 2) AS BilledMRR
${PAID_INVOICES_SQL}
GROUP BY i.InvoiceMonth, i.InvoiceQuarter, p.PlanName;`
