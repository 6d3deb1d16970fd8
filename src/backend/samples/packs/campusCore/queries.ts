import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { CAMPUSCORE_SLUG } from '@/backend/samples/packs/slugs'
import { IS_COMPLETED, percentWhere } from './schema'

const id = itemIdsOf(CAMPUSCORE_SLUG).query

export const CAMPUSCORE_QUERIES = {
  tuitionDecomp: makeSavedQuery({
    id: id('tuition-decomp'),
    name: 'Tuition & Enrollment Root-Cause Dataset',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 'e', name: 'Enrollments', alias: 'e' },
        { id: 'c', name: 'Courses', alias: 'c' },
        { id: 'd', name: 'Departments', alias: 'd' },
        { id: 's', name: 'Students', alias: 's' },
      ],
      joins: [
        { source: 'e.CourseID', target: 'c.CourseID' },
        { source: 'c.DepartmentID', target: 'd.DepartmentID' },
        { source: 'e.StudentID', target: 's.StudentID' },
      ],
      columns: [
        'e.EnrollmentID',
        'd.DepartmentName',
        'c.CourseCode',
        'c.CourseTitle',
        'c.DeliveryMode',
        'c.CourseLevel',
        's.StudentSegment',
        's.FinancialAidTier',
        'e.ActivityDate',
        'e.StudyHours',
        'e.FinalScore',
        'e.CompletionStatus',
        'e.TuitionAmount',
      ],
    }),
  }),
  deptDelivery: makeSavedQuery({
    id: id('dept-delivery'),
    name: 'Department × Delivery Mode Outcomes',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 'e', name: 'Enrollments', alias: 'e' },
        { id: 'c', name: 'Courses', alias: 'c' },
        { id: 'd', name: 'Departments', alias: 'd' },
      ],
      joins: [
        { source: 'e.CourseID', target: 'c.CourseID' },
        { source: 'c.DepartmentID', target: 'd.DepartmentID' },
      ],
      columns: [
        { field: 'd.DepartmentName', aggregate: 'GROUP_BY' },
        { field: 'c.DeliveryMode', aggregate: 'GROUP_BY' },
        { field: 'e.EnrollmentID', aggregate: 'COUNT', alias: 'EnrollmentCount' },
        { field: 'e.FinalScore', aggregate: 'AVG', alias: 'AvgFinalScore' },
        { field: 'e.TuitionAmount', aggregate: 'SUM', alias: 'TotalTuition', sort: 'DESC', sortOrder: 1 },
      ],
    }),
  }),
  studyVsScore: makeSavedQuery({
    id: id('study-vs-score'),
    name: 'Study Hours vs. Final Score by Course',
    sql: `
SELECT
  c.CourseCode,
  c.CourseTitle,
  d.DepartmentName,
  c.DeliveryMode,
  c.CourseLevel,
  ROUND(AVG(e.StudyHours), 1) AS StudyHours,
  ROUND(AVG(e.FinalScore), 1) AS FinalScore,
  COUNT(e.EnrollmentID) AS EnrollmentCount,
  ROUND(SUM(e.TuitionAmount), 2) AS TotalTuition
FROM Enrollments e
INNER JOIN Courses c ON c.CourseID = e.CourseID
INNER JOIN Departments d ON d.DepartmentID = c.DepartmentID
GROUP BY c.CourseID, c.CourseCode, c.CourseTitle, d.DepartmentName, c.DeliveryMode, c.CourseLevel
ORDER BY FinalScore DESC;`,
  }),
  deliveryMix: makeSavedQuery({
    id: id('delivery-mix'),
    name: 'Enrollments & Outcomes by Delivery Mode',
    sql: `
SELECT
  c.DeliveryMode,
  COUNT(e.EnrollmentID) AS EnrollmentCount,
  SUM(CASE WHEN ${IS_COMPLETED} THEN 1 ELSE 0 END) AS CompletedCount,
  ${percentWhere(IS_COMPLETED)} AS CompletionRatePct,
  ROUND(AVG(e.FinalScore), 1) AS AvgFinalScore,
  ROUND(SUM(e.TuitionAmount), 2) AS TotalTuition
FROM Enrollments e
INNER JOIN Courses c ON c.CourseID = e.CourseID
GROUP BY c.DeliveryMode
ORDER BY EnrollmentCount DESC;`,
  }),
  academicScorecard: makeSavedQuery({
    id: id('academic-scorecard'),
    name: 'Academic Outcomes Scorecard Monthly KPIs',
    sql: `
SELECT
  SUBSTR(e.ActivityDate, 1, 7) || '-01' AS MonthDate,
  COUNT(e.EnrollmentID) AS EnrollmentCount,
  ${percentWhere(IS_COMPLETED)} AS CompletionRatePct,
  ROUND(AVG(e.FinalScore), 1) AS AvgFinalScore,
  ${percentWhere("e.CompletionStatus = 'Dropped'")} AS DropoutRatePct,
  ${percentWhere("c.DeliveryMode IN ('Online', 'Hybrid')")} AS DigitalDeliveryMixPct,
  ROUND(SUM(e.TuitionAmount), 2) AS TotalTuition
FROM Enrollments e
INNER JOIN Courses c ON c.CourseID = e.CourseID
GROUP BY SUBSTR(e.ActivityDate, 1, 7)
ORDER BY MonthDate ASC;`,
  }),
}
