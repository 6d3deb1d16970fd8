/*
 * Builds the visuals of the campus pack, then a scorecard that drills into them and two dashboards
 * that arrange them. Most visuals read a saved query, while the calendar reads the Enrollments
 * table itself. Later items hold references to earlier ones, so the constants must keep this
 * order: visuals, scorecard, dashboards. Field names are plain strings that have to match the
 * columns of their source.
 */
import { band, executiveBands, rootCauseBands, TREE_PX } from '@/backend/samples/kit/dashboards'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, averageOf, eachOf, rowCountOf, sumOf } from '@/backend/samples/kit/measures'
import { fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { CAMPUSCORE_SLUG } from '@/backend/samples/packs/slugs'
import { DEANS } from './departments'
import { queries } from './queries'

/**
 * Binds the pack's slug once, so the calls below pass only their own local ids.
 */
const make = insightsOf(CAMPUSCORE_SLUG)

/**
 * All three read the same query and trend on the same date, so their figures cover the same rows.
 * The score is averaged over those rows, not course by course: a course with more rows weighs
 * more.
 */
const kpis = [
  make.kpi('kpi-enrollments', {
    name: 'Total Course Enrollments',
    description: 'All student course enrollments across the institution.',
    source: queries['tuition-decomp'],
    measure: rowCountOf('EnrollmentID', 'Total Enrollments'),
    trendDateField: 'ActivityDate',
  }),
  make.kpi('kpi-tuition', {
    name: 'Total Tuition Revenue',
    description:
      'Gross tuition billed across the undergraduate, graduate, continuing education and certificate cohorts.',
    source: queries['tuition-decomp'],
    measure: sumOf('TuitionAmount', 'Total Tuition', asDollars()),
    trendDateField: 'ActivityDate',
  }),
  make.kpi('kpi-final-score', {
    name: 'Avg Course Final Score',
    description: 'The mean final exam and coursework score over all 96 courses.',
    source: queries['tuition-decomp'],
    measure: averageOf('FinalScore', 'Avg Final Score', asNumber(1)),
    trendDateField: 'ActivityDate',
  }),
]

/**
 * Uses the same query and measure as the tuition KPI, so the total at the root agrees with that
 * card. The smart split field is also one of the explaining fields.
 */
const tree = make.tree('decomp-tuition', {
  name: 'Tuition Revenue Root-Cause Explorer',
  description: 'Breaks tuition revenue down by department, delivery mode, course level and student segment.',
  source: queries['tuition-decomp'],
  measure: sumOf('TuitionAmount', 'Total Tuition', asDollars()),
  explainByFields: ['DepartmentName', 'DeliveryMode', 'CourseLevel', 'StudentSegment'],
  smartSplitField: 'DeliveryMode',
})

/**
 * Submissions grow with study hours in the seed: 30 hours and a draw of 3 give 13.5 + 3, rounded
 * to 17. The calendar therefore shows study load as well as the number of enrollments on a day.
 */
const calendar = make.calendar('calendar-activity', {
  name: 'Daily Course Activity & Submissions',
  description: 'Daily assignment and quiz submissions, in the rhythm of the spring and fall semesters.',
  source: 'Enrollments',
  dateField: 'ActivityDate',
  measure: sumOf('SubmissionsCount', 'Submissions', asNumber()),
})

/**
 * Points should slope upwards, since the seed adds 0.68 points for each hour of study: ten more
 * hours are worth 6.8 points before noise and clamping.
 */
const effort = make.chart('scatter-study-score', {
  name: 'Study Hours vs. Final Score by Course',
  description: 'Average study hours against the average final score, one point for each course.',
  visualType: 'scatter',
  source: queries['study-vs-score'],
  x: { field: 'StudyHours', alias: 'Avg Study Hours' },
  y: [eachOf('FinalScore', 'Avg Final Score', asNumber(1))],
  color: 'DepartmentName',
  size: { field: 'EnrollmentCount', alias: 'Enrollments' },
  tooltip: ['CourseCode', 'CourseTitle', 'DeliveryMode'],
})

/**
 * Eight departments by three modes make 24 cells. The seed gives each department a course in each
 * mode and each course an enrollment, so every pair has data behind it.
 */
const pivot = make.pivot('pivot-outcomes', {
  name: 'Department × Delivery Mode Outcomes',
  description: 'Tuition revenue by department and delivery mode.',
  source: queries['dept-delivery'],
  measure: sumOf('TotalTuition', 'Total Tuition', asDollars()),
  rowFields: ['DepartmentName'],
  columnFields: ['DeliveryMode'],
})

/**
 * Adds up EnrollmentCount for each mode, so a slice measures enrollments, not courses. The Online
 * & Hybrid metric of the scorecard drills into this chart.
 */
const deliveryModes = make.chart('pie-delivery', {
  name: 'Enrollments by Delivery Mode',
  description: 'The shares of the Online, Hybrid and In-Person formats.',
  visualType: 'pie',
  source: queries['delivery-mix'],
  x: 'DeliveryMode',
  y: [sumOf('EnrollmentCount', 'Enrollments', asNumber())],
})

/**
 * Takes a plain mean of the query's rows, so each row counts the same: 90 and 96 average to 93,
 * however many enrollments stand behind each. That suits rates; the enrollment and tuition metrics
 * ask for SUM instead.
 */
const monthly = (field: string) => fromRows(field, 'AVG', 'MonthDate')

/**
 * Returns a partial metric to be spread into a full one, which adds its own name, owner, weight
 * and target.
 */
const monthlyPercent = (field: string) => ({ actual: monthly(field), ...IN_PERCENT })

/**
 * Targets take three forms: a plain number to reach, atMost where lower is better, and a value
 * with a band. A dropout rate of 5.0 meets the limit of 5.6, and 6.1 does not; a digital mix of 90
 * lies above its band of 75 to 88. The final score comes from Enrollments, not from the
 * scorecard's query. The seed writes 3048 enrollments, 198 above the target of 2850. The 3.2 hours
 * in a note repeat the Hybrid extraHours of the seed, so change both together.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Academic Success & Enrollment Scorecard',
  description:
    'Higher-education scorecard of enrollments, completion rate, average final score, dropout rate, the digital delivery band and tuition revenue.',
  source: queries['academic-scorecard'],
  periodLabel: '8 Departments · 96 Courses · FY 2024–2026',
  perspectives: {
    'persp-cc-outcomes': {
      name: 'Student Outcomes & Mastery',
      description: 'How many courses are completed, and how well cohorts master them',
      weight: 2,
      metrics: {
        'sc-cc-completion': {
          name: 'Course Completion Rate',
          owner: DEANS[1],
          note: 'Study groups led by teaching assistants support the online cohorts of the Intro 100 courses.',
          weight: 2,
          ...monthlyPercent('CompletionRatePct'),
          target: 94,
          drillTo: pivot,
        },
        'sc-cc-final-score': {
          name: 'Avg Final Score',
          owner: DEANS[2],
          note: 'Hybrid cohorts, with their extra 3.2 study hours, score higher than online ones.',
          weight: 2,
          actual: fromOther('Enrollments', 'FinalScore', 'AVG', 'ActivityDate'),
          target: 80,
          ...measuredIn('pts', asNumber(1)),
          drillTo: effort,
        },
      },
    },
    'persp-cc-growth': {
      name: 'Enrollment & Tuition Growth',
      description: "Enrollment volume over the terms, and the institution's tuition performance",
      weight: 1.5,
      metrics: {
        'sc-cc-enrollments': {
          name: 'Total Enrollments',
          owner: DEANS[0],
          note: 'The Computer Science and Data Science tracks draw the most enrollments, above all in Fall.',
          weight: 1.5,
          actual: fromRows('EnrollmentCount', 'SUM', 'MonthDate'),
          target: 2850,
          format: asNumber(),
          drillTo: calendar,
        },
        'sc-cc-tuition': {
          name: 'Total Tuition Revenue',
          owner: DEANS[5],
          note: 'The Graduate 500 and STEM tracks bring net tuition above plan.',
          weight: 1.5,
          actual: fromRows('TotalTuition', 'SUM', 'MonthDate'),
          target: 7_200_000,
          format: asDollars(),
          drillTo: tree,
        },
      },
    },
    'persp-cc-modality': {
      name: 'Retention & Modality Mix',
      description: 'Keeping dropouts down, and the Online and Hybrid mix inside its corridor',
      weight: 1.5,
      metrics: {
        'sc-cc-dropout': {
          name: 'Dropout Rate',
          owner: DEANS[3],
          note: 'Lower is better — advisers reach out when study hours fall below 15.',
          weight: 2,
          ...monthlyPercent('DropoutRatePct'),
          target: { atMost: 5.6 },
          drillTo: effort,
        },
        'sc-cc-digital-mix': {
          name: 'Online & Hybrid Mix',
          owner: DEANS[4],
          note: 'The 75% to 88% band balances online reach with the capacity of campus labs.',
          weight: 1.5,
          ...monthlyPercent('DigitalDeliveryMixPct'),
          target: { value: 82, bandMin: 75, bandMax: 88 },
          drillTo: deliveryModes,
        },
      },
    },
  },
})

/**
 * The helper returns a list of bands, which is spread so that the tree can follow as a last band
 * of its own.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'CampusCore Academic Success Board',
  description:
    'Executive board: academic KPI cards with sparklines, the scorecard, the delivery mix, the daily submissions calendar and the two-level tuition tree.',
  bands: [...executiveBands(kpis, [scorecard, deliveryModes], calendar), band(TREE_PX, tree)],
})

/**
 * Reuses the tree and scorecard objects of the first board, so an edit to either shows on both.
 * The pivot gets its own band at the end.
 */
const outcomesDashboard = make.dashboard('outcomes-dashboard', {
  name: 'CampusCore Outcomes & Tuition Deep-Dive',
  description:
    "Analytics board: the two-level tuition decomposition, study hours against final scores, the scorecard's health ring and the department by delivery-mode pivot.",
  bands: [...rootCauseBands(tree, effort, scorecard), band(348, pivot)],
})

/**
 * Items used by a dashboard are listed too, ahead of the boards. Making a new visual above isn't
 * enough: it has to be added here to be part of the exported list, which now holds 11 items.
 */
export const insights = [
  ...kpis,
  scorecard,
  tree,
  calendar,
  effort,
  pivot,
  deliveryModes,
  dashboard,
  outcomesDashboard,
]
