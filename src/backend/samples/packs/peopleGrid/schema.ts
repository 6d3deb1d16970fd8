/**
 * Creates five tables, their indexes and two views for the HR database. Employees point to a
 * department and a location; salary changes and events point to an employee. Dates are TEXT, and
 * hiring-velocity cuts the month out of them, so they must be written year first. AttritionEvents
 * holds hires and promotions too, hence IsAttrition, which the root-cause view filters on. The
 * headcount view tests Active inside the LEFT JOIN condition: a department without active staff
 * stays listed with a count of 0, whereas the same test in WHERE would drop it.
 */
export const SCHEMA = `
CREATE TABLE Departments (
  DepartmentID INTEGER PRIMARY KEY,
  DepartmentName TEXT NOT NULL UNIQUE,
  CostCenter TEXT NOT NULL,
  AnnualBudget REAL NOT NULL,
  HeadcountTarget INTEGER NOT NULL
);

CREATE TABLE Locations (
  LocationID INTEGER PRIMARY KEY,
  LocationName TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Country TEXT NOT NULL,
  Region TEXT NOT NULL,
  CostOfLaborIndex REAL NOT NULL
);

CREATE TABLE Employees (
  EmployeeID INTEGER PRIMARY KEY,
  DepartmentID INTEGER NOT NULL,
  LocationID INTEGER NOT NULL,
  FullName TEXT NOT NULL,
  Level TEXT NOT NULL,
  WorkMode TEXT NOT NULL,
  HireDate TEXT NOT NULL,
  TenureYears REAL NOT NULL,
  BaseSalary REAL NOT NULL,
  BonusTargetPct REAL NOT NULL,
  CompaRatio REAL NOT NULL,
  EmploymentStatus TEXT NOT NULL,
  FOREIGN KEY (DepartmentID) REFERENCES Departments(DepartmentID),
  FOREIGN KEY (LocationID) REFERENCES Locations(LocationID)
);

CREATE TABLE CompensationHistory (
  CompID INTEGER PRIMARY KEY,
  EmployeeID INTEGER NOT NULL,
  EffectiveDate TEXT NOT NULL,
  ChangeType TEXT NOT NULL,
  PreviousSalary REAL NOT NULL,
  NewSalary REAL NOT NULL,
  MeritPct REAL NOT NULL,
  FOREIGN KEY (EmployeeID) REFERENCES Employees(EmployeeID)
);

CREATE TABLE AttritionEvents (
  EventID INTEGER PRIMARY KEY,
  EmployeeID INTEGER NOT NULL,
  EventDate TEXT NOT NULL,
  EventCategory TEXT NOT NULL,
  ExitReason TEXT NOT NULL,
  ReplacementCost REAL NOT NULL,
  IsAttrition INTEGER NOT NULL DEFAULT 0,
  FOREIGN KEY (EmployeeID) REFERENCES Employees(EmployeeID)
);

CREATE INDEX idx_HR_Emp_Dept ON Employees(DepartmentID);
CREATE INDEX idx_HR_Emp_Loc ON Employees(LocationID);
CREATE INDEX idx_HR_Emp_Status ON Employees(EmploymentStatus);
CREATE INDEX idx_HR_Comp_Emp ON CompensationHistory(EmployeeID);
CREATE INDEX idx_HR_Comp_Date ON CompensationHistory(EffectiveDate);
CREATE INDEX idx_HR_Events_Emp ON AttritionEvents(EmployeeID);
CREATE INDEX idx_HR_Events_Date ON AttritionEvents(EventDate);
CREATE INDEX idx_HR_Events_Attr ON AttritionEvents(IsAttrition);

CREATE VIEW vw_DepartmentHeadcount AS
SELECT
  d.DepartmentName,
  d.CostCenter,
  d.AnnualBudget,
  d.HeadcountTarget,
  COUNT(e.EmployeeID) AS ActiveHeadcount,
  ROUND(SUM(e.BaseSalary), 2) AS TotalPayroll,
  ROUND(AVG(e.BaseSalary), 2) AS AvgSalary,
  ROUND(AVG(e.TenureYears), 2) AS AvgTenureYears
FROM Departments d
LEFT JOIN Employees e ON e.DepartmentID = d.DepartmentID AND e.EmploymentStatus = 'Active'
GROUP BY d.DepartmentID, d.DepartmentName, d.CostCenter, d.AnnualBudget, d.HeadcountTarget
ORDER BY ActiveHeadcount DESC;

CREATE VIEW vw_AttritionRootCause AS
SELECT
  d.DepartmentName,
  l.LocationName,
  e.Level,
  e.WorkMode,
  a.ExitReason,
  COUNT(a.EventID) AS ExitCount,
  ROUND(SUM(a.ReplacementCost), 2) AS TotalReplacementCost
FROM AttritionEvents a
INNER JOIN Employees e ON e.EmployeeID = a.EmployeeID
INNER JOIN Departments d ON d.DepartmentID = e.DepartmentID
INNER JOIN Locations l ON l.LocationID = e.LocationID
WHERE a.IsAttrition = 1
GROUP BY d.DepartmentName, l.LocationName, e.Level, e.WorkMode, a.ExitReason
ORDER BY TotalReplacementCost DESC;`
