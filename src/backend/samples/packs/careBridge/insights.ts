/*
 * Defines the charts, scorecard and dashboards of the CareBridge sample on top of its saved
 * queries. Measures and field names are plain strings that have to match the columns of the chosen
 * source. Single visuals are built first, then the scorecard, whose metrics link to them, and last
 * the dashboards, which arrange both. The order of the constants matters, since a later one uses
 * the earlier objects directly.
 */
import { band, executiveBands, rootCauseBands, TREE_PX } from '@/backend/samples/kit/dashboards'
import { US_STATE_CHOROPLETH } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, averageOf, eachOf, rowCountOf, sumOf } from '@/backend/samples/kit/measures'
import { fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { CAREBRIDGE_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'

const make = insightsOf(CAREBRIDGE_SLUG)

/**
 * Adds up a column that is already a count. It fits sources grouped by state or department, where
 * counting rows would give the number of groups instead of encounters.
 */
const encounterCount = sumOf('EncounterCount', 'Encounters', asNumber())

/**
 * The three tiles read the row-level dataset with one row per encounter, so counting, summing and
 * averaging need no weighting. A grouped source would turn the average stay into an average of
 * averages.
 */
const kpis = [
  make.kpi('kpi-encounters', {
    name: 'Total Clinical Encounters',
    description: 'Total inpatient, emergency, and outpatient clinical encounters across CareBridge Health.',
    source: queries['cost-drivers'],
    measure: rowCountOf('EncounterID', 'Total Encounters'),
    trendDateField: 'AdmitDate',
  }),
  make.kpi('kpi-total-cost', {
    name: 'Total Clinical Charges',
    description:
      'Aggregate inpatient, emergency, and outpatient clinical charges across CareBridge facilities.',
    source: queries['cost-drivers'],
    measure: sumOf('TotalCost', 'Total Clinical Cost', asDollars()),
    trendDateField: 'AdmitDate',
  }),
  make.kpi('kpi-avg-los', {
    name: 'Avg Length of Stay (Days)',
    description: 'Mean patient length of stay across all encounters with monthly trend sparkline.',
    source: queries['cost-drivers'],
    measure: averageOf('LengthOfStayDays', 'Avg LOS (Days)', asNumber(2)),
    trendDateField: 'AdmitDate',
  }),
]

/**
 * The fields to split by must be columns of the cost-drivers query; dropping one from its SELECT
 * breaks that level of the tree. The measure is taken from individual encounters, so it adds up
 * correctly under whichever split is chosen.
 */
const decompCost = make.tree('decomp-cost', {
  name: 'Clinical Cost Root-Cause Explorer',
  description:
    'Interactive Decomposition Tree breaking down Total Clinical Cost by Facility, Department, Admission Type, Diagnosis Group, and Payer Type.',
  source: queries['cost-drivers'],
  measure: sumOf('TotalCost', 'Total Clinical Cost', asDollars()),
  explainByFields: ['FacilityName', 'DepartmentName', 'AdmissionType', 'DiagnosisGroup', 'PayerType'],
  smartSplitField: 'DepartmentName',
})

/**
 * Reads the Encounters table by name instead of a saved query, as date and id are all it needs.
 */
const calendarAdmissions = make.calendar('calendar-admissions', {
  name: 'Daily Patient Admissions',
  description:
    'Daily clinical admissions heatmap highlighting winter respiratory surges and Monday intake peaks.',
  source: 'Encounters',
  dateField: 'AdmitDate',
  measure: rowCountOf('EncounterID', 'Admissions'),
})

/**
 * The source is grouped by the facility's state, so a patient treated away from home counts where
 * the care took place.
 */
const stateMap = make.map('state-map', {
  name: 'US Patient Volume by State',
  description: 'US state choropleth of total clinical encounters across CareBridge facilities.',
  source: queries['state-volume'],
  y: [encounterCount],
  tooltip: ['State', 'PatientCount', 'AvgLosDays'],
  mapConfig: US_STATE_CHOROPLETH,
})

/**
 * Plots single encounters, not totals. The source query keeps one encounter in eight, so the
 * points are a sample and should not be used for sums.
 */
const scatterLosCost = make.chart('scatter-los-cost', {
  name: 'Length of Stay vs. Clinical Cost',
  description:
    'Correlation between patient Length of Stay (days) and Total Clinical Cost grouped by clinical department.',
  visualType: 'scatter',
  source: queries['los-vs-cost'],
  x: { field: 'LengthOfStayDays', alias: 'Length of Stay (Days)' },
  y: [eachOf('TotalCost', 'Total Clinical Cost', asDollars())],
  color: 'DepartmentName',
  tooltip: ['FacilityName', 'AdmissionType', 'DiagnosisGroup'],
})

const deptBar = make.chart('dept-bar', {
  name: 'Encounters by Department',
  description: 'Clinical encounter volume ranked by hospital department.',
  visualType: 'horizontal_bar',
  source: queries['dept-encounters'],
  x: 'DepartmentName',
  y: [encounterCount],
  sortBy: { target: 'y', direction: 'desc' },
})

/**
 * Averages a column that already holds one value per month, so months count equally whatever their
 * volume. With 10% of 100 encounters in one month and 20% of 50 in the next, this gives 15%, while
 * the pooled rate would be 13.3%.
 */
const monthly = (field: string) => fromRows(field, 'AVG', 'MonthDate')

/**
 * Average stay is taken from the Encounters table itself, so encounters weigh equally there,
 * unlike the rates read through monthly. Volume uses SUM because monthly counts add up; over the
 * full seeded data they come to 3,280 against a target of 3,000. Targets take three forms: atMost
 * for figures that should stay low, a plain number for those that should reach it, and a band for
 * bed utilization, where 82 is the goal and 78 to 86 the accepted range. Metrics drill to visuals
 * declared above, so those cannot move below this constant.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Clinical Quality & Operations Scorecard',
  description:
    'Multi-perspective health system scorecard monitoring encounter volume, length of stay, 30-day readmissions, encounter cost, reimbursement capture, and target-band bed utilization.',
  source: queries['clinical-scorecard'],
  periodLabel: '28 Facilities · FY 2024–2026',
  perspectives: {
    'persp-cb-quality': {
      name: 'Clinical Quality & Outcomes',
      description: 'Patient stay efficiency and 30-day readmission prevention across service lines',
      weight: 2,
      metrics: {
        'sc-cb-los': {
          name: 'Avg Length of Stay',
          owner: 'Dr. Marcus Chen',
          note: 'Lower is better — discharge care coordinators trimming Oncology stays, while those in Cardiology grew.',
          weight: 2,
          actual: fromOther('Encounters', 'LengthOfStayDays', 'AVG', 'AdmitDate'),
          target: { atMost: 3.85 },
          ...measuredIn('days', asNumber(2)),
          drillTo: scatterLosCost,
        },
        'sc-cb-readmit': {
          name: '30-Day Readmission Rate',
          owner: 'Dr. Priya Patel',
          note: 'Lower is better — post-discharge medication adherence outreach targeting high-risk tiers.',
          weight: 2,
          actual: monthly('ReadmissionRatePct'),
          target: { atMost: 12.5 },
          ...IN_PERCENT,
          drillTo: deptBar,
        },
      },
    },
    'persp-cb-capacity': {
      name: 'Volume & Bed Capacity',
      description: 'System intake volume and optimal ward utilization corridor',
      weight: 1.5,
      accentSlot: 2,
      metrics: {
        'sc-cb-volume': {
          name: 'Total Clinical Volume',
          owner: 'Dr. Elena Vance',
          note: 'Winter respiratory surge lifted Q1–Q4 intake ahead of annual volume target.',
          weight: 1.5,
          actual: fromRows('EncounterCount', 'SUM', 'MonthDate'),
          target: 3000,
          format: asNumber(),
          drillTo: calendarAdmissions,
        },
        'sc-cb-bed-util': {
          name: 'Bed & Ward Utilization',
          owner: 'Hannah Brooks',
          note: 'Target band 78%–86% prevents ED boarding bottlenecks while preserving staffed bed efficiency.',
          weight: 1.5,
          actual: monthly('BedUtilizationPct'),
          target: { value: 82, bandMin: 78, bandMax: 86 },
          ...IN_PERCENT,
          drillTo: calendarAdmissions,
        },
      },
    },
    'persp-cb-revenue': {
      name: 'Revenue Cycle & Cost',
      description: 'Per-encounter clinical cost containment and payer reimbursement capture',
      weight: 1.5,
      accentSlot: 3,
      metrics: {
        'sc-cb-cost': {
          name: 'Avg Encounter Cost',
          owner: 'Dr. Kenji Takahashi',
          note: 'Lower is better — academic medical centers driving premium oncology & cardiac spend.',
          weight: 1.5,
          actual: monthly('AvgEncounterCost'),
          target: { atMost: 18_500 },
          format: asDollars(),
          drillTo: decompCost,
        },
        'sc-cb-reimb': {
          name: 'Reimbursement Capture %',
          owner: 'Claire Mercer',
          note: 'Clean-claim coding automation keeping commercial & Medicare realization near 80% goal.',
          weight: 1.5,
          actual: monthly('ReimbursementRatePct'),
          target: 80,
          ...IN_PERCENT,
          drillTo: stateMap,
        },
      },
    },
  },
})

/**
 * Takes the insight objects themselves rather than their keys, so a renamed or removed visual
 * shows up as a compile error. The cost tree gets a band of its own below the executive layout.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'CareBridge Clinical & Revenue Cycle Board',
  description:
    'Executive healthcare operations dashboard tracking sparkline clinical KPIs, multi-perspective clinical scorecard, US state patient volume, daily admissions calendar, and 2-level clinical cost decomposition.',
  bands: [...executiveBands(kpis, [scorecard, stateMap], calendarAdmissions), band(TREE_PX, decompCost)],
})

/**
 * Reuses the tree, scatter and scorecard objects from above, so a change to one of them appears on
 * both boards that show it.
 */
const rootCauseDashboard = make.dashboard('root-cause-dashboard', {
  name: 'CareBridge Department & Cost Deep-Dive',
  description:
    'Interactive clinical root-cause board pairing 2-level cost decomposition, length-of-stay vs. cost correlation, clinical health ring, and department encounter rankings.',
  bands: [...rootCauseBands(decompCost, scatterLosCost, scorecard), band(320, deptBar)],
})

/**
 * The list the pack publishes. A visual built above but left out here would not be part of the
 * content, even if a dashboard refers to it. Three tiles and eight further entries make 11, the
 * figure the pack metadata states as insightCount.
 */
export const insights = [
  ...kpis,
  scorecard,
  decompCost,
  calendarAdmissions,
  stateMap,
  scatterLosCost,
  deptBar,
  dashboard,
  rootCauseDashboard,
]
