import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { HR_SLUG } from '@/backend/samples/packs/slugs'

const id = itemIdsOf(HR_SLUG).query

export const PEOPLEGRID_QUERIES = {
  attritionDecomp: makeSavedQuery({
    id: id('attrition-decomp'),
    name: 'Voluntary Attrition & Replacement Cost',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't_att', name: 'AttritionEvents', alias: 'a' },
        { id: 't_emp', name: 'Employees', alias: 'e' },
        { id: 't_dept', name: 'Departments', alias: 'd' },
        { id: 't_loc', name: 'Locations', alias: 'l' },
      ],
      joins: [
        { source: 'a.EmployeeID', target: 'e.EmployeeID' },
        { source: 'e.DepartmentID', target: 'd.DepartmentID' },
        { source: 'e.LocationID', target: 'l.LocationID' },
      ],
      columns: [
        'a.EventID',
        'd.DepartmentName',
        'l.LocationName',
        'e.Level',
        'e.WorkMode',
        'a.ExitReason',
        'a.EventDate',
        'a.ReplacementCost',
        'e.BaseSalary',
        { field: 'a.IsAttrition', aggregate: 'WHERE', criteria: '= 1', show: false },
      ],
    }),
  }),
  deptHeadcount: makeSavedQuery({
    id: id('dept-headcount'),
    name: 'Active Headcount & Payroll by Department',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't_emp', name: 'Employees', alias: 'e' },
        { id: 't_dept', name: 'Departments', alias: 'd' },
        { id: 't_loc', name: 'Locations', alias: 'l' },
      ],
      joins: [
        { source: 'e.DepartmentID', target: 'd.DepartmentID' },
        { source: 'e.LocationID', target: 'l.LocationID' },
      ],
      columns: [
        { field: 'd.DepartmentName', aggregate: 'GROUP_BY' },
        { field: 'e.EmployeeID', aggregate: 'COUNT', alias: 'ActiveHeadcount', sort: 'DESC', sortOrder: 1 },
        { field: 'e.BaseSalary', aggregate: 'SUM', alias: 'TotalPayroll' },
        { field: 'e.BaseSalary', aggregate: 'AVG', alias: 'AvgSalary' },
        { field: 'e.EmploymentStatus', aggregate: 'WHERE', criteria: "= 'Active'", show: false },
      ],
    }),
  }),
  tenureComp: makeSavedQuery({
    id: id('tenure-comp'),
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
  }),
  hiringVelocity: makeSavedQuery({
    id: id('hiring-velocity'),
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
  }),
  workforceScorecard: makeSavedQuery({
    id: id('workforce-scorecard'),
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
  }),
}
