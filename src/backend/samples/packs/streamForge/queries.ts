/*
 * Defines the pack's saved queries, keyed by the names under which the insights pick their
 * sources. Those insights refer to the result columns by name, so renaming an alias here breaks
 * the visual that reads it.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { MEDIA_SLUG } from '@/backend/samples/packs/slugs'

/**
 * In monthly-kpis a comparison yields 1 or 0 in SQLite, so SUM counts the matches, and 100.0 keeps
 * the division from being cut to whole numbers. PremiumMixPct is a share of sessions, not of
 * subscribers. ChurnRatePct is the share of Cancel among the month's events: 3 of 20 give 15.0. A
 * month without events would give NULL, which COALESCE turns into 0.0. PeriodDate turns
 * '2025-03-14' into '2025-03-01'. In country-map, ActiveSubscribers counts people with at least
 * one session, whatever their AccountStatus.
 */
export const queries = queriesOf(MEDIA_SLUG, {
  'watch-decomp': {
    name: 'Watch Hours by Genre, Region & Device',
    canvas: `
SELECT
  t.Genre, s.Region, w.DeviceType, s.SubscriptionTier, w.SessionDate, w.WatchHours, w.CompletionPct
FROM WatchSessions w
INNER JOIN Titles t ON w.TitleID = t.TitleID
INNER JOIN Subscribers s ON w.SubscriberID = s.SubscriberID`,
  },
  'device-share': {
    name: 'Streaming Share by Device & Plan Tier',
    canvas: `
SELECT
  w.DeviceType, s.SubscriptionTier,
  COUNT(w.SessionID) AS Sessions,
  SUM(w.WatchHours) AS WatchHours,
  AVG(w.CompletionPct) AS AvgCompletionPct
FROM WatchSessions w
INNER JOIN Subscribers s ON w.SubscriberID = s.SubscriberID
GROUP BY w.DeviceType, s.SubscriptionTier
ORDER BY WatchHours DESC`,
  },
  'country-map': {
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
  },
  'genre-quarter': {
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
  },
  'monthly-kpis': {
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
  },
})
