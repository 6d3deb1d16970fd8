/*
 * Registers the catalogue entry for the CampusCore sample: its labels, its table names and how
 * many views, queries and insights it brings.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { CAMPUSCORE_SLUG } from '@/backend/samples/packs/slugs'

export const CAMPUSCORE_LEARNING_PACK = defineGeneratedPack({
  slug: CAMPUSCORE_SLUG,
  name: 'CampusCore Learning',
  industry: 'Education & EdTech',
  tagline: 'Academic success scorecard, study-hour vs. score scatter, delivery pivots & tuition trees.',
  description:
    'Higher-education and EdTech workspace with 8 academic departments, 64 instructors, 96 courses (Online, Hybrid, In-Person), 760 synthetic students, and 3,048 daily enrollments (2024–2026) tracking study hours, scores, and tuition.',
  category: 'health-energy-education',
  iconKey: 'graduation-cap',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'PIVOT', 'WIZARD'],
  tableNames: ['Departments', 'Instructors', 'Courses', 'Students', 'Enrollments'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 11,
  featuredOrder: 12,
  // The dynamic import puts off loading the content module until this function is called, so
  // listing the pack needs only the metadata above.
  loadContent: () => import('./content'),
})
