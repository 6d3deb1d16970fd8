/**
 * Creates the pack's five tables, seven indexes and two views as one SQL script. Plants own lines,
 * lines own runs and runs own inspections, while each run also names one supplier; each table is
 * created after those it references. Dates are TEXT, and the queries rely on the ISO form to
 * compare and cut them. ScrapCost exists on both runs and inspections, and the views differ in
 * which they use: the plant summary sums the runs', the root-cause view lists the inspections'.
 * Inner joins leave plants without runs out of the summary.
 */
export const SCHEMA = `
CREATE TABLE Plants (
  PlantID INTEGER PRIMARY KEY,
  PlantCode TEXT NOT NULL UNIQUE,
  PlantName TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Country TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  CapacityUnitsPerDay INTEGER NOT NULL,
  TargetOeePct REAL NOT NULL,
  AnnualScrapBudget REAL NOT NULL
);

CREATE TABLE Suppliers (
  SupplierID INTEGER PRIMARY KEY,
  SupplierName TEXT NOT NULL,
  MaterialCategory TEXT NOT NULL,
  Country TEXT NOT NULL,
  QualityTier TEXT NOT NULL,
  LeadTimeDays INTEGER NOT NULL
);

CREATE TABLE ProductionLines (
  LineID INTEGER PRIMARY KEY,
  PlantID INTEGER NOT NULL,
  LineCode TEXT NOT NULL UNIQUE,
  LineName TEXT NOT NULL,
  ProductFamily TEXT NOT NULL,
  AutomationLevel TEXT NOT NULL,
  FOREIGN KEY (PlantID) REFERENCES Plants(PlantID)
);

CREATE TABLE ProductionRuns (
  RunID INTEGER PRIMARY KEY,
  LineID INTEGER NOT NULL,
  SupplierID INTEGER NOT NULL,
  RunDate TEXT NOT NULL,
  Shift TEXT NOT NULL,
  UnitsProduced INTEGER NOT NULL,
  UnitsScrapped INTEGER NOT NULL,
  DowntimeMinutes INTEGER NOT NULL,
  OeePct REAL NOT NULL,
  UnitCost REAL NOT NULL,
  ScrapCost REAL NOT NULL,
  FOREIGN KEY (LineID) REFERENCES ProductionLines(LineID),
  FOREIGN KEY (SupplierID) REFERENCES Suppliers(SupplierID)
);

CREATE TABLE QualityInspections (
  InspectionID INTEGER PRIMARY KEY,
  RunID INTEGER NOT NULL,
  InspectedDate TEXT NOT NULL,
  DefectCategory TEXT NOT NULL,
  Severity TEXT NOT NULL,
  DefectsFound INTEGER NOT NULL,
  ScrapCost REAL NOT NULL,
  InspectorName TEXT NOT NULL,
  PassedFlag INTEGER NOT NULL,
  FOREIGN KEY (RunID) REFERENCES ProductionRuns(RunID)
);

CREATE INDEX idx_Lines_PlantID ON ProductionLines(PlantID);
CREATE INDEX idx_Runs_LineID ON ProductionRuns(LineID);
CREATE INDEX idx_Runs_SupplierID ON ProductionRuns(SupplierID);
CREATE INDEX idx_Runs_RunDate ON ProductionRuns(RunDate);
CREATE INDEX idx_Runs_Shift ON ProductionRuns(Shift);
CREATE INDEX idx_Inspections_RunID ON QualityInspections(RunID);
CREATE INDEX idx_Inspections_Category ON QualityInspections(DefectCategory);

CREATE VIEW vw_PlantOeeSummary AS
SELECT
  p.PlantID,
  p.PlantName,
  p.City,
  p.Country,
  p.Region,
  COUNT(r.RunID) AS RunCount,
  SUM(r.UnitsProduced) AS TotalUnitsProduced,
  SUM(r.UnitsScrapped) AS TotalUnitsScrapped,
  SUM(r.DowntimeMinutes) AS TotalDowntimeMinutes,
  ROUND(AVG(r.OeePct), 1) AS AvgOeePct,
  ROUND(SUM(r.ScrapCost), 2) AS TotalScrapCost
FROM Plants p
INNER JOIN ProductionLines l ON l.PlantID = p.PlantID
INNER JOIN ProductionRuns r ON r.LineID = l.LineID
GROUP BY p.PlantID, p.PlantName, p.City, p.Country, p.Region;

CREATE VIEW vw_ScrapRootCause AS
SELECT
  q.InspectionID,
  q.InspectedDate,
  p.PlantName,
  p.Region,
  l.LineName,
  l.ProductFamily,
  r.Shift,
  q.DefectCategory,
  q.Severity,
  s.SupplierName,
  s.QualityTier,
  q.DefectsFound,
  q.ScrapCost,
  r.DowntimeMinutes
FROM QualityInspections q
INNER JOIN ProductionRuns r ON r.RunID = q.RunID
INNER JOIN ProductionLines l ON l.LineID = r.LineID
INNER JOIN Plants p ON p.PlantID = l.PlantID
INNER JOIN Suppliers s ON s.SupplierID = r.SupplierID;`
