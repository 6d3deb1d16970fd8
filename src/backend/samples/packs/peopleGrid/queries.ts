/*
 * Defines the five saved queries of the HR pack under keys that the insights use to name their
 * source. Two are given as canvas and three as sql. Charts refer to the selected columns and
 * aliases by plain strings, so renaming one here breaks the insight that reads it.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { HR_SLUG } from '@/backend/samples/packs/slugs'

/**
 * Exits are told in two ways: attrition-decomp tests IsAttrition on events, the scorecard query
 * tests EmploymentStatus on employees, so the seeded data must keep both in step. In that query,
 * 30 exited out of 240 give 12.5, and NULLIF turns a workforce without active staff into NULL. In
 * hiring-velocity, the first seven characters of a date form the month, '2025-03' for instance. A
 * month with five accepted offers, two promotions and three exits has a net change of 2, since
 * promotions count as 0.
 */
export const queries = queriesOf(HR_SLUG, {
  'attrition-decomp': {
    name: 'Voluntary Attrition & Replacement Cost',
    canvas: `
SELECT
  a.EventID, d.DepartmentName, l.LocationName, e.Level, e.WorkMode, a.ExitReason, a.EventDate,
  a.ReplacementCost, e.BaseSalary
FROM AttritionEvents a
INNER JOIN Employees e ON a.EmployeeID = e.EmployeeID
INNER JOIN Departments d ON e.DepartmentID = d.DepartmentID
INNER JOIN Locations l ON e.LocationID = l.LocationID
WHERE a.IsAttrition = 1`,
  },
  'dept-headcount': {
    name: 'Active Headcount & Payroll by Department',
    canvas: `
SELECT
  d.DepartmentName,
  COUNT(e.EmployeeID) AS ActiveHeadcount,
  SUM(e.BaseSalary) AS TotalPayroll,
  AVG(e.BaseSalary) AS AvgSalary
FROM Employees e
INNER JOIN Departments d ON e.DepartmentID = d.DepartmentID
INNER JOIN Locations l ON e.LocationID = l.LocationID
WHERE e.EmploymentStatus = 'Active'
GROUP BY d.DepartmentName
ORDER BY ActiveHeadcount DESC`,
  },
  'tenure-comp': {
    name: 'Tenure vs. Base Compensation Equity',
    sql: `
SELECT
  e.EmployeeID,
  e.FullName,
  d.DepartmentName,
  l.LocationName,
  e.Level,
  e.WorkMode,
  e.TenureYears,
  e.BaseSalary,
  e.CompaRatio
FROM Employees e
INNER JOIN Departments d ON d.DepartmentID = e.DepartmentID
INNER JOIN Locations l ON l.LocationID = e.LocationID
WHERE e.EmploymentStatus = 'Active'
ORDER BY e.BaseSalary DESC;`,
  },
  'hiring-velocity': {
    name: 'Monthly Recruiting Velocity & Attrition',
    sql: `
SELECT
  SUBSTR(EventDate, 1, 7) AS Month,
  SUM(CASE WHEN EventCategory = 'Offer Accepted' THEN 1 ELSE 0 END) AS Hires,
  SUM(CASE WHEN EventCategory = 'Promotion' THEN 1 ELSE 0 END) AS Promotions,
  SUM(IsAttrition) AS Exits,
  SUM(CASE WHEN EventCategory = 'Offer Accepted' THEN 1 WHEN IsAttrition = 1 THEN -1 ELSE 0 END) AS NetHeadcountDelta
FROM AttritionEvents
GROUP BY SUBSTR(EventDate, 1, 7)
ORDER BY Month ASC;`,
  },
  'workforce-scorecard': {
    name: 'Workforce Retention & Talent Mix KPIs',
    sql: `
SELECT
  ROUND(100.0 * SUM(e.EmploymentStatus = 'Exited') / COUNT(e.EmployeeID), 2) AS AttritionRatePct,
  ROUND(100.0 * SUM(e.EmploymentStatus = 'Active') / COUNT(e.EmployeeID), 2) AS RetentionRatePct,
  ROUND(100.0 * SUM(e.EmploymentStatus = 'Active' AND d.DepartmentName = 'Engineering')
    / NULLIF(SUM(e.EmploymentStatus = 'Active'), 0), 2) AS EngineeringSharePct,
  ROUND(AVG(CASE WHEN e.EmploymentStatus = 'Active' THEN e.CompaRatio END), 3) AS AvgCompaRatio
FROM Employees e
INNER JOIN Departments d ON d.DepartmentID = e.DepartmentID;`,
  },
})
