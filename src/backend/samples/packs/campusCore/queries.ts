/*
 * Defines the saved SQL of the CampusCore sample, from row-level enrollments to totals by course,
 * delivery mode and month. The queries start from Enrollments and join outward, so a course
 * without enrollments yields no row. Percentages come from the fragments in the schema module,
 * which keeps the completion rate here the same as in the database view.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { CAMPUSCORE_SLUG } from '@/backend/samples/packs/slugs'
import { IS_COMPLETED, percentWhere } from './schema'

/**
 * The aliases e and c are fixed, because the spliced conditions name e.CompletionStatus and
 * c.DeliveryMode; the scorecard joins Courses only for the latter. It turns a month into a full
 * date by keeping seven characters of ActivityDate and adding a day: '2025-03-17' becomes
 * '2025-03-01'. Such text sorts in date order, so ORDER BY MonthDate is chronological. Dropped and
 * completed shares are counted separately and need not add up to 100, since another status would
 * fall in neither.
 */
export const queries = queriesOf(CAMPUSCORE_SLUG, {
  'tuition-decomp': {
    name: 'Tuition & Enrollment Root-Cause Dataset',
    canvas: `
SELECT
  e.EnrollmentID, d.DepartmentName, c.CourseCode, c.CourseTitle, c.DeliveryMode, c.CourseLevel,
  s.StudentSegment, s.FinancialAidTier, e.ActivityDate, e.StudyHours, e.FinalScore, e.CompletionStatus,
  e.TuitionAmount
FROM Enrollments e
INNER JOIN Courses c ON e.CourseID = c.CourseID
INNER JOIN Departments d ON c.DepartmentID = d.DepartmentID
INNER JOIN Students s ON e.StudentID = s.StudentID`,
  },
  'dept-delivery': {
    name: 'Department × Delivery Mode Outcomes',
    canvas: `
SELECT
  d.DepartmentName, c.DeliveryMode,
  COUNT(e.EnrollmentID) AS EnrollmentCount,
  AVG(e.FinalScore) AS AvgFinalScore,
  SUM(e.TuitionAmount) AS TotalTuition
FROM Enrollments e
INNER JOIN Courses c ON e.CourseID = c.CourseID
INNER JOIN Departments d ON c.DepartmentID = d.DepartmentID
GROUP BY d.DepartmentName, c.DeliveryMode
ORDER BY TotalTuition DESC`,
  },
  'study-vs-score': {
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
  },
  'delivery-mix': {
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
  },
  'academic-scorecard': {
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
  },
})
