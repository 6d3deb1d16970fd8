/*
 * Declares the catalog entry of the HR pack: its texts, tags, table names and counts, plus a
 * function that loads the actual content.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { HR_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts are written by hand and must follow the content: five entries in queries.ts, two
 * views in schema.ts, eleven insights in insights.ts.
 */
export const PEOPLEGRID_HR_PACK = defineGeneratedPack({
  slug: HR_SLUG,
  name: 'PeopleGrid HR',
  industry: 'Human Resources & Workforce',
  tagline: 'Headcount mix, pay equity scatter, hiring velocity & voluntary attrition drivers.',
  description:
    'Workforce & people analytics dataset with 5 relational tables (~3,102 rows), 2 views, Visual Brackwell joins, Workforce & Talent Health Scorecard, tenure-vs-compensation scatter plot, work mode donut, daily HR activity calendar, 2-level attrition root-cause decomposition tree, two executive dashboards, and a Headcount & Payroll Budget Planner worksheet.',
  category: 'finance-risk-people',
  iconKey: 'users',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'SHEET', 'WIZARD'],
  tableNames: ['Departments', 'Locations', 'Employees', 'CompensationHistory', 'AttritionEvents'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 11,
  featuredOrder: 6,
  // The import sits inside the function, so this entry can be listed without pulling in the
  // content module.
  loadContent: () => import('./content'),
})
