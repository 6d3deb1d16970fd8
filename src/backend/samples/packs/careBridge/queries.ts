import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { CAREBRIDGE_SLUG } from '@/backend/samples/packs/slugs'
import { STATE_VOLUME_SQL } from './schema'

const id = itemIdsOf(CAREBRIDGE_SLUG).query

export const CAREBRIDGE_QUERIES = {
  costDrivers: makeSavedQuery({
    id: id('cost-drivers'),
    name: 'Clinical Cost Root-Cause Dataset',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 'e', name: 'Encounters', alias: 'e' },
        { id: 'f', name: 'Facilities', alias: 'f' },
        { id: 'd', name: 'Departments', alias: 'd' },
        { id: 'p', name: 'Patients', alias: 'p' },
      ],
      joins: [
        { source: 'e.FacilityID', target: 'f.FacilityID' },
        { source: 'e.DepartmentID', target: 'd.DepartmentID' },
        { source: 'e.PatientID', target: 'p.PatientID' },
      ],
      columns: [
        'e.EncounterID',
        'f.FacilityName',
        'f.FacilityType',
        'f.State',
        'f.Region',
        'd.DepartmentName',
        'e.AdmissionType',
        'e.DiagnosisGroup',
        'p.PayerType',
        'e.AdmitDate',
        'e.LengthOfStayDays',
        'e.TotalCost',
        'e.Readmitted30Day',
      ],
    }),
  }),
  deptEncounters: makeSavedQuery({
    id: id('dept-encounters'),
    name: 'Encounters & Cost by Department',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 'e', name: 'Encounters', alias: 'e' },
        { id: 'd', name: 'Departments', alias: 'd' },
      ],
      joins: [{ source: 'e.DepartmentID', target: 'd.DepartmentID' }],
      columns: [
        { field: 'd.DepartmentName', aggregate: 'GROUP_BY' },
        { field: 'e.EncounterID', aggregate: 'COUNT', alias: 'EncounterCount', sort: 'DESC', sortOrder: 1 },
        { field: 'e.TotalCost', aggregate: 'SUM', alias: 'TotalClinicalCost' },
        { field: 'e.LengthOfStayDays', aggregate: 'AVG', alias: 'AvgLosDays' },
      ],
    }),
  }),
  stateVolume: makeSavedQuery({
    id: id('state-volume'),
    name: 'US Patient Volume by State',
    sql: STATE_VOLUME_SQL,
  }),
  losVsCost: makeSavedQuery({
    id: id('los-vs-cost'),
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
  }),
  clinicalScorecard: makeSavedQuery({
    id: id('clinical-scorecard'),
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
  }),
}
