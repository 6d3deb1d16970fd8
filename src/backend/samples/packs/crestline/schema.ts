/**
 * Creates five tables, their indexes and two reporting views in one script, in which parents
 * precede the tables that refer to them. Properties own units, leases tie a unit to a tenant, and
 * a maintenance request points to both a property and a unit, so that repair costs can be summed
 * by property without a join through Units. Dates are stored as text; the queries cut the month
 * from the first seven characters, which needs the form YYYY-MM-DD.
 */
export const SCHEMA = `
CREATE TABLE Properties (
  PropertyID INTEGER PRIMARY KEY,
  PropertyCode TEXT NOT NULL UNIQUE,
  PropertyName TEXT NOT NULL,
  PropertyType TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Metro TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  YearBuilt INTEGER NOT NULL,
  TotalUnits INTEGER NOT NULL,
  AvgMarketRent REAL NOT NULL,
  PurchasePrice REAL NOT NULL
);

CREATE TABLE Units (
  UnitID INTEGER PRIMARY KEY,
  PropertyID INTEGER NOT NULL,
  UnitNumber TEXT NOT NULL,
  UnitClass TEXT NOT NULL,
  SqFt INTEGER NOT NULL,
  MarketRent REAL NOT NULL,
  OccupancyStatus TEXT NOT NULL,
  FOREIGN KEY (PropertyID) REFERENCES Properties(PropertyID)
);

CREATE TABLE Tenants (
  TenantID INTEGER PRIMARY KEY,
  TenantName TEXT NOT NULL,
  TenantType TEXT NOT NULL,
  CreditBand TEXT NOT NULL,
  Email TEXT NOT NULL UNIQUE,
  MoveInYear INTEGER NOT NULL
);

CREATE TABLE Leases (
  LeaseID INTEGER PRIMARY KEY,
  UnitID INTEGER NOT NULL,
  TenantID INTEGER NOT NULL,
  StartDate TEXT NOT NULL,
  EndDate TEXT NOT NULL,
  MonthlyRent REAL NOT NULL,
  CollectedRent REAL NOT NULL,
  LeaseTermMonths INTEGER NOT NULL,
  Status TEXT NOT NULL,
  FOREIGN KEY (UnitID) REFERENCES Units(UnitID),
  FOREIGN KEY (TenantID) REFERENCES Tenants(TenantID)
);

CREATE TABLE MaintenanceRequests (
  RequestID INTEGER PRIMARY KEY,
  PropertyID INTEGER NOT NULL,
  UnitID INTEGER NOT NULL,
  OpenedDate TEXT NOT NULL,
  Category TEXT NOT NULL,
  Priority TEXT NOT NULL,
  VendorName TEXT NOT NULL,
  RepairCost REAL NOT NULL,
  ResolutionDays INTEGER NOT NULL,
  Status TEXT NOT NULL,
  FOREIGN KEY (PropertyID) REFERENCES Properties(PropertyID),
  FOREIGN KEY (UnitID) REFERENCES Units(UnitID)
);

CREATE INDEX idx_Units_PropertyID ON Units(PropertyID);
CREATE INDEX idx_Leases_UnitID ON Leases(UnitID);
CREATE INDEX idx_Leases_TenantID ON Leases(TenantID);
CREATE INDEX idx_Leases_StartDate ON Leases(StartDate);
CREATE INDEX idx_Maint_PropertyID ON MaintenanceRequests(PropertyID);
CREATE INDEX idx_Maint_OpenedDate ON MaintenanceRequests(OpenedDate);
CREATE INDEX idx_Maint_Category ON MaintenanceRequests(Category);

CREATE VIEW vw_PropertyPortfolioNoi AS
SELECT
  p.PropertyID,
  p.PropertyName,
  p.PropertyType,
  p.Metro,
  p.State,
  p.TotalUnits,
  ROUND(COALESCE(SUM(CASE WHEN l.Status IN ('Active', 'Renewed') THEN l.MonthlyRent ELSE 0 END), 0), 2) AS MonthlyRentRoll,
  ROUND(COALESCE((
    SELECT SUM(m.RepairCost) FROM MaintenanceRequests m WHERE m.PropertyID = p.PropertyID
  ), 0), 2) AS TotalMaintenanceSpend
FROM Properties p
LEFT JOIN Units u ON u.PropertyID = p.PropertyID
LEFT JOIN Leases l ON l.UnitID = u.UnitID
GROUP BY p.PropertyID, p.PropertyName, p.PropertyType, p.Metro, p.State, p.TotalUnits;

CREATE VIEW vw_MaintenanceSpendDrivers AS
SELECT
  m.RequestID,
  m.OpenedDate,
  p.PropertyType,
  p.Metro,
  p.PropertyName,
  p.State,
  m.Category,
  m.Priority,
  m.VendorName,
  m.RepairCost,
  m.ResolutionDays
FROM MaintenanceRequests m
INNER JOIN Properties p ON p.PropertyID = m.PropertyID;`
