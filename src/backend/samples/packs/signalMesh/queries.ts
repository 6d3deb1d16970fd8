import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { TELCO_SLUG } from '@/backend/samples/packs/slugs'

const id = itemIdsOf(TELCO_SLUG).query

export const TELECOM_QUERIES = {
  incidents: makeSavedQuery({
    id: id('incident-decomp'),
    name: 'Incident Downtime by Region, Cause & Plan Tier',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-inc', name: 'NetworkIncidents', alias: 'n' },
        { id: 't-towers', name: 'CellTowers', alias: 't' },
        { id: 't-plans', name: 'ServicePlans', alias: 'p' },
      ],
      joins: [
        { source: 'n.TowerID', target: 't.TowerID' },
        { source: 'n.PlanID', target: 'p.PlanID' },
      ],
      columns: [
        't.Region',
        'n.CauseCategory',
        'n.Severity',
        'p.PlanTier',
        'n.IncidentDate',
        'n.DowntimeMinutes',
        'n.MttrMinutes',
        'n.SlaCreditCost',
      ],
    }),
  }),
  causes: makeSavedQuery({
    id: id('cause-downtime'),
    name: 'Downtime Minutes & MTTR by Root Cause',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-inc', name: 'NetworkIncidents', alias: 'n' },
        { id: 't-towers', name: 'CellTowers', alias: 't' },
      ],
      joins: [{ source: 'n.TowerID', target: 't.TowerID' }],
      columns: [
        { field: 'n.CauseCategory', aggregate: 'GROUP_BY' },
        { field: 'n.IncidentID', aggregate: 'COUNT', alias: 'IncidentCount' },
        {
          field: 'n.DowntimeMinutes',
          aggregate: 'SUM',
          alias: 'DowntimeMinutes',
          sort: 'DESC',
          sortOrder: 0,
        },
        { field: 'n.MttrMinutes', aggregate: 'AVG', alias: 'AvgMttrMinutes' },
      ],
    }),
  }),
  monthlyLatency: makeSavedQuery({
    id: id('monthly-latency'),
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
  }),
  hotspots: makeSavedQuery({
    id: id('tower-hotspots'),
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
  }),
  monthlyKpis: makeSavedQuery({
    id: id('noc-kpis'),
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
  }),
}
