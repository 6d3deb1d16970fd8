import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { MEDIA_SLUG } from '@/backend/samples/packs/slugs'

const id = itemIdsOf(MEDIA_SLUG).query

export const MEDIA_QUERIES = {
  viewings: makeSavedQuery({
    id: id('watch-decomp'),
    name: 'Watch Hours by Genre, Region & Device',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-sessions', name: 'WatchSessions', alias: 'w' },
        { id: 't-titles', name: 'Titles', alias: 't' },
        { id: 't-subs', name: 'Subscribers', alias: 's' },
      ],
      joins: [
        { source: 'w.TitleID', target: 't.TitleID' },
        { source: 'w.SubscriberID', target: 's.SubscriberID' },
      ],
      columns: [
        't.Genre',
        's.Region',
        'w.DeviceType',
        's.SubscriptionTier',
        'w.SessionDate',
        'w.WatchHours',
        'w.CompletionPct',
      ],
    }),
  }),
  deviceShare: makeSavedQuery({
    id: id('device-share'),
    name: 'Streaming Share by Device & Plan Tier',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-sessions', name: 'WatchSessions', alias: 'w' },
        { id: 't-subs', name: 'Subscribers', alias: 's' },
      ],
      joins: [{ source: 'w.SubscriberID', target: 's.SubscriberID' }],
      columns: [
        { field: 'w.DeviceType', aggregate: 'GROUP_BY' },
        { field: 's.SubscriptionTier', aggregate: 'GROUP_BY' },
        { field: 'w.SessionID', aggregate: 'COUNT', alias: 'Sessions' },
        { field: 'w.WatchHours', aggregate: 'SUM', alias: 'WatchHours', sort: 'DESC', sortOrder: 0 },
        { field: 'w.CompletionPct', aggregate: 'AVG', alias: 'AvgCompletionPct' },
      ],
    }),
  }),
  countries: makeSavedQuery({
    id: id('country-map'),
    name: 'Global Watch Hours by Country',
    sql: `
SELECT
  s.Country,
  s.Region,
  COUNT(DISTINCT s.SubscriberID) AS ActiveSubscribers,
  COUNT(w.SessionID) AS Sessions,
  ROUND(SUM(w.WatchHours), 1) AS WatchHours,
  ROUND(AVG(w.CompletionPct), 1) AS AvgCompletionPct
FROM WatchSessions w
INNER JOIN Subscribers s ON s.SubscriberID = w.SubscriberID
GROUP BY s.Country, s.Region
ORDER BY WatchHours DESC;`,
  }),
  genreQuarter: makeSavedQuery({
    id: id('genre-quarter'),
    name: 'Viewing Hours by Genre & Quarter',
    sql: `
SELECT
  w.QuarterLabel AS Quarter,
  t.Genre,
  COUNT(w.SessionID) AS Sessions,
  ROUND(SUM(w.WatchHours), 1) AS WatchHours
FROM WatchSessions w
INNER JOIN Titles t ON t.TitleID = w.TitleID
GROUP BY w.QuarterLabel, t.Genre
ORDER BY Quarter ASC, WatchHours DESC;`,
  }),
  monthlyKpis: makeSavedQuery({
    id: id('monthly-kpis'),
    name: 'Monthly Streaming Engagement & Churn KPIs',
    sql: `
SELECT
  SUBSTR(w.SessionDate, 1, 7) || '-01' AS PeriodDate,
  COUNT(w.SessionID) AS Sessions,
  ROUND(SUM(w.WatchHours), 1) AS WatchHours,
  ROUND(AVG(w.WatchHours), 2) AS AvgSessionHours,
  ROUND(AVG(w.CompletionPct), 1) AS AvgCompletionPct,
  ROUND(100.0 * SUM(s.SubscriptionTier = 'Premium 4K') / COUNT(w.SessionID), 1) AS PremiumMixPct,
  (
    SELECT COALESCE(ROUND(100.0 * SUM(e.EventType = 'Cancel') / COUNT(e.EventID), 1), 0.0)
    FROM SubscriptionEvents e
    WHERE SUBSTR(e.EventDate, 1, 7) = SUBSTR(w.SessionDate, 1, 7)
  ) AS ChurnRatePct,
  ROUND(SUM(w.AdRevenue), 2) AS AdRevenue
FROM WatchSessions w
INNER JOIN Subscribers s ON s.SubscriberID = w.SubscriberID
GROUP BY SUBSTR(w.SessionDate, 1, 7)
ORDER BY PeriodDate ASC;`,
  }),
}
