/*
 * Describes the streaming pack for the library and says how to load its content.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { MEDIA_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts are written by hand and have to follow the content: two views, five queries, and
 * eight insights with the dashboard included.
 */
export const STREAMFORGE_PACK = defineGeneratedPack({
  slug: MEDIA_SLUG,
  name: 'StreamForge Media',
  industry: 'Media, Streaming & Gaming',
  tagline: 'Global streaming watch hours, world audience map, genre cohorts & device share.',
  description:
    'Global video & gaming streaming dataset with 5 relational tables (Titles, Creators, Subscribers, WatchSessions, SubscriptionEvents), 2 SQL views, 5 saved queries, 7 insights (Scorecard, KPI, 2-level Decomp, Calendar, World Region Map, Stacked Bar, Pie), and an animated Executive Dashboard.',
  category: 'digital-hospitality-telecom',
  iconKey: 'tv',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'WIZARD'],
  tableNames: ['Titles', 'Creators', 'Subscribers', 'WatchSessions', 'SubscriptionEvents'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 8,
  featuredOrder: 14,
  // A dynamic import, so the generator and insights load when this is called, not along with the
  // card.
  loadContent: () => import('./content'),
})
