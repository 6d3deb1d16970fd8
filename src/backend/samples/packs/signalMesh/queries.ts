/*
 * Holds the saved queries behind the telecom visuals, keyed by the ids that insights.ts looks up,
 * so renaming a key breaks that lookup. They join incidents to towers and plans, or condense them
 * by cause, month or tower. The grouped ones return one row per group, which the visuals rely on
 * when they aggregate again.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { TELCO_SLUG } from '@/backend/samples/packs/slugs'

/**
 * In `noc-kpis` the incidents are condensed to one row per month before the join. Joined directly,
 * each of the 48 readings of a month would repeat for every incident and inflate the traffic.
 * Grouping by the two incident figures splits nothing, as a month has just one pair. The query
 * starts from the readings, so a month without incidents shows 0, while incidents in a month
 * without readings are left out. Months become first days: '2025-03-15' turns into '2025-03-01'.
 */
export const queries = queriesOf(TELCO_SLUG, {
  'incident-decomp': {
    name: 'Incident Downtime by Region, Cause & Plan Tier',
    canvas: `
SELECT
  t.Region, n.CauseCategory, n.Severity, p.PlanTier, n.IncidentDate, n.DowntimeMinutes, n.MttrMinutes,
  n.SlaCreditCost
FROM NetworkIncidents n
INNER JOIN CellTowers t ON n.TowerID = t.TowerID
INNER JOIN ServicePlans p ON n.PlanID = p.PlanID`,
  },
  'cause-downtime': {
    name: 'Downtime Minutes & MTTR by Root Cause',
    canvas: `
SELECT
  n.CauseCategory,
  COUNT(n.IncidentID) AS IncidentCount,
  SUM(n.DowntimeMinutes) AS DowntimeMinutes,
  AVG(n.MttrMinutes) AS AvgMttrMinutes
FROM NetworkIncidents n
INNER JOIN CellTowers t ON n.TowerID = t.TowerID
GROUP BY n.CauseCategory
ORDER BY DowntimeMinutes DESC`,
  },
  'monthly-latency': {
    name: 'Monthly Latency & Incident Trend',
    sql: `
SELECT
  SUBSTR(IncidentDate, 1, 7) AS Month,
  COUNT(IncidentID) AS IncidentCount,
  ROUND(AVG(AvgLatencyMs), 1) AS AvgLatencyMs,
  ROUND(AVG(MttrMinutes), 1) AS AvgMttrMinutes,
  SUM(DowntimeMinutes) AS TotalDowntimeMin
FROM NetworkIncidents
GROUP BY SUBSTR(IncidentDate, 1, 7)
ORDER BY Month ASC;`,
  },
  'tower-hotspots': {
    name: 'Cell Tower & Incident Hotspots',
    sql: `
SELECT
  t.TowerCode, t.TowerName, t.TowerType, t.City, t.State, t.Region, t.Latitude, t.Longitude,
  COUNT(n.IncidentID) AS IncidentCount,
  COALESCE(SUM(n.DowntimeMinutes), 0) AS DowntimeMinutes,
  ROUND(COALESCE(AVG(n.MttrMinutes), 0), 1) AS AvgMttrMinutes
FROM CellTowers t
LEFT JOIN NetworkIncidents n ON n.TowerID = t.TowerID
GROUP BY t.TowerID, t.TowerCode, t.TowerName, t.TowerType, t.City, t.State, t.Region, t.Latitude, t.Longitude
ORDER BY DowntimeMinutes DESC;`,
  },
  'noc-kpis': {
    name: 'Monthly NOC Reliability & SLA Summary',
    sql: `
SELECT
  SUBSTR(u.MetricDate, 1, 7) || '-01' AS PeriodDate,
  ROUND(AVG(u.UptimePct), 3) AS NetworkUptimePct,
  ROUND(AVG(u.AvgLatencyMs), 1) AS AvgLatencyMs,
  ROUND(SUM(u.DataTrafficTB), 1) AS DataTrafficTB,
  COALESCE(n.DowntimeMinutes, 0) AS IncidentDowntimeMin,
  ROUND(COALESCE(n.MttrMinutes, 0), 1) AS AvgMttrMinutes
FROM UsageMetrics u
LEFT JOIN (
  SELECT SUBSTR(IncidentDate, 1, 7) AS Month, SUM(DowntimeMinutes) AS DowntimeMinutes, AVG(MttrMinutes) AS MttrMinutes
  FROM NetworkIncidents
  GROUP BY SUBSTR(IncidentDate, 1, 7)
) n ON n.Month = SUBSTR(u.MetricDate, 1, 7)
GROUP BY SUBSTR(u.MetricDate, 1, 7), n.DowntimeMinutes, n.MttrMinutes
ORDER BY PeriodDate ASC;`,
  },
})
