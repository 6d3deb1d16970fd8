/*
 * Defines the eight departments that the seeding code builds on, each joined with its dean and its
 * course topics. Numeric columns steer the generated data: weight drives demand, baseTuition the
 * fees and baseScore the final scores. Deans are matched by position and topics by department
 * code, so the three lists must be edited together.
 */
import { namesOf } from '@/backend/samples/kit/names'
import { tableOf } from '@/backend/samples/kit/rows'

/**
 * Position is the link: the first entry belongs to department 1. The scorecard also picks metric
 * owners by index, so reordering this list changes owners there too.
 */
export const DEANS = [
  'Dr. Priya Novak',
  'Dr. Kenji Foster',
  'Dr. Rachel Alvarez',
  'Dr. Amara Sullivan',
  'Dr. Victor Shah',
  'Dr. Leila Mercer',
  'Dr. Simon Ibrahim',
  'Dr. Mei Kowalski',
] as const

/**
 * Commas separate the topics, so a title can't contain one. Each list holds 12, and course ids
 * count on equal lengths. Position matters as well, since it sets a course's level, code number
 * and instructor, and the delivery mode of the first three.
 */
const COURSE_TOPICS = {
  CS: `Distributed Systems, Algorithms & Structures, Cloud Architecture, Operating Systems,
    Compiler Design, Software Engineering, Cybersecurity Ops, Database Internals, Systems Programming,
    AI Foundations, Web Engineering, Network Protocols`,
  DS: `Statistical Modeling, Machine Learning, Causal Inference, Deep Learning, Data Visualization,
    Time Series Analysis, NLP Applications, Bayesian Methods, Feature Engineering, MLOps Pipelines,
    Experiment Design, Spatial Analytics`,
  BA: `Financial Modeling, Pricing Analytics, Supply Chain Ops, Marketing Attribution, Executive BI,
    Decision Science, Risk Analytics, Product Strategy, Forecasting Methods, Operations Research,
    Growth Metrics, Revenue Ops`,
  NURS: `Clinical Informatics, Acute Care Practice, Pharmacology, Public Health Systems, Patient Safety,
    Health Policy, Evidence-Based Care, Community Nursing, Critical Care, Diagnostics Lab,
    Telehealth Delivery, Care Coordination`,
  ENG: `Thermodynamics, Control Systems, Robotics Kinematics, Materials Science, Embedded Firmware,
    Power Electronics, Fluid Mechanics, Structural Analysis, CAD Prototyping, Signal Processing,
    Mechatronics Lab, Clean Energy Systems`,
  ECON: `Econometrics, Macroeconomic Policy, Behavioral Economics, Industrial Organization,
    International Trade, Game Theory, Public Finance, Labor Markets, Monetary Theory,
    Development Economics, Market Design, Quantitative Finance`,
  PSYC: `Cognitive Science, Research Methods, Developmental Psych, Organizational Psych,
    Neuroscience Basics, Social Cognition, Behavioral Statistics, Human Factors, Learning Theory,
    Clinical Assessment, Positive Psychology, Decision Making`,
  DES: `Interaction Design, Design Systems, Typography Studio, Visual Storytelling, UX Research Lab,
    Motion Prototyping, Accessibility Craft, Product Aesthetics, Information Design, Service Design,
    Brand Identity, Spatial Interfaces`,
}

/**
 * Ids must run from 1 to 8 in row order, because instructors are dealt by position while course
 * ids are computed from DepartmentID. The weights add up to 100. A baseScore of 86 lifts expected
 * scores by (86 - 82) * 0.6 = 2.4 points, and one of 80 lowers them by 1.2.
 */
export const CAMPUS_DEPARTMENTS = tableOf(
  [
    'DepartmentID',
    'DepartmentName',
    'DepartmentCode',
    'AnnualGrantBudget',
    'weight',
    'baseTuition',
    'baseScore',
  ],
  [
    [1, 'Computer Science', 'CS', 1_850_000, 23, 2450, 84],
    [2, 'Data Science', 'DS', 1_620_000, 19, 2600, 85],
    [3, 'Business Analytics', 'BA', 1_280_000, 16, 2250, 82],
    [4, 'Nursing & Health', 'NURS', 1_490_000, 13, 2350, 86],
    [5, 'Engineering', 'ENG', 1_740_000, 11, 2500, 81],
    [6, 'Economics', 'ECON', 940_000, 7, 1950, 80],
    [7, 'Psychology', 'PSYC', 860_000, 6, 1850, 83],
    [8, 'Digital Design', 'DES', 790_000, 5, 1900, 85],
  ],
).map((department, index) => ({
  ...department,
  DeanName: DEANS[index],
  topics: namesOf(COURSE_TOPICS[department.DepartmentCode]),
}))
