/*
 * Defines the saved SQL behind the CareBridge visuals, from encounter rows to monthly indicators.
 * The state query is taken from the schema module, so the saved query and the database view share
 * one text.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { CAREBRIDGE_SLUG } from '@/backend/samples/packs/slugs'
import { STATE_VOLUME_SQL } from './schema'

/**
 * The scatter query keeps ids divisible by 8, and 3,280 / 8 = 410 matches its LIMIT, so more
 * seeded rows would lose the cheapest points. Bed utilization is derived from total stay, not from
 * bed counts: 480 days in a month give 74 + 480 / 48 = 84%, and from 1,008 days on the result
 * stays at 95%. NULLIF turns a zero cost total into NULL, so the reimbursement rate becomes NULL
 * instead of dividing by zero.
 */
export const queries = queriesOf(CAREBRIDGE_SLUG, {
  'cost-drivers': {
    name: 'Clinical Cost Root-Cause Dataset',
    canvas: `
SELECT
  e.EncounterID, f.FacilityName, f.FacilityType, f.State, f.Region, d.DepartmentName, e.AdmissionType,
  e.DiagnosisGroup, p.PayerType, e.AdmitDate, e.LengthOfStayDays, e.TotalCost, e.Readmitted30Day
FROM Encounters e
INNER JOIN Facilities f ON e.FacilityID = f.FacilityID
INNER JOIN Departments d ON e.DepartmentID = d.DepartmentID
INNER JOIN Patients p ON e.PatientID = p.PatientID`,
  },
  'dept-encounters': {
    name: 'Encounters & Cost by Department',
    canvas: `
SELECT
  d.DepartmentName,
  COUNT(e.EncounterID) AS EncounterCount,
  SUM(e.TotalCost) AS TotalClinicalCost,
  AVG(e.LengthOfStayDays) AS AvgLosDays
FROM Encounters e
INNER JOIN Departments d ON e.DepartmentID = d.DepartmentID
GROUP BY d.DepartmentName
ORDER BY EncounterCount DESC`,
  },
  'state-volume': {
    name: 'US Patient Volume by State',
    sql: STATE_VOLUME_SQL,
  },
  'los-vs-cost': {
    name: 'Length of Stay vs. Clinical Cost',
    sql: `
SELECT
  e.EncounterID, d.DepartmentName, f.FacilityName, e.AdmissionType, e.DiagnosisGroup,
  e.LengthOfStayDays, e.TotalCost, e.Readmitted30Day
FROM Encounters e
INNER JOIN Departments d ON d.DepartmentID = e.DepartmentID
INNER JOIN Facilities f ON f.FacilityID = e.FacilityID
WHERE e.EncounterID % 8 = 0
ORDER BY e.TotalCost DESC
LIMIT 410;`,
  },
  'clinical-scorecard': {
    name: 'Clinical Scorecard Monthly KPIs',
    sql: `
SELECT
  SUBSTR(AdmitDate, 1, 7) || '-01' AS MonthDate,
  COUNT(EncounterID) AS EncounterCount,
  ROUND(AVG(LengthOfStayDays), 2) AS AvgLosDays,
  ROUND(100.0 * SUM(Readmitted30Day) / COUNT(EncounterID), 1) AS ReadmissionRatePct,
  ROUND(AVG(TotalCost), 2) AS AvgEncounterCost,
  ROUND(100.0 * SUM(ReimbursedAmount) / NULLIF(SUM(TotalCost), 0), 1) AS ReimbursementRatePct,
  ROUND(MIN(95.0, MAX(64.0, 74.0 + SUM(LengthOfStayDays) / 48.0)), 1) AS BedUtilizationPct
FROM Encounters
GROUP BY SUBSTR(AdmitDate, 1, 7)
ORDER BY MonthDate ASC;`,
  },
})
