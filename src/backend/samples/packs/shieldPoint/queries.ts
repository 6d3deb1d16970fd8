import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { SHIELDPOINT_SLUG } from '@/backend/samples/packs/slugs'
import { LOSS_RATIO_SQL } from './schema'

const id = itemIdsOf(SHIELDPOINT_SLUG).query

export const SHIELDPOINT_QUERIES = {
  severityDecomp: makeSavedQuery({
    id: id('severity-decomp'),
    name: 'Claims Severity Root-Cause Dataset',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't_claims', name: 'Claims', alias: 'c' },
        { id: 't_pol', name: 'Policies', alias: 'p' },
        { id: 't_agt', name: 'Agents', alias: 'a' },
      ],
      joins: [
        { source: 'c.PolicyID', target: 'p.PolicyID' },
        { source: 'p.AgentID', target: 'a.AgentID' },
      ],
      columns: [
        'c.ClaimID',
        'p.PolicyLine',
        'c.CauseOfLoss',
        'c.Region',
        'c.State',
        'c.SeverityBand',
        'a.ChannelTier',
        'c.FiledDate',
        'c.ClaimAmount',
        'c.PayoutAmount',
        'c.ClaimStatus',
      ],
    }),
  }),
  lineCausePivot: makeSavedQuery({
    id: id('line-cause-pivot'),
    name: 'Policy Line × Cause of Loss Severity',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't_claims', name: 'Claims', alias: 'c' },
        { id: 't_pol', name: 'Policies', alias: 'p' },
      ],
      joins: [{ source: 'c.PolicyID', target: 'p.PolicyID' }],
      columns: [
        { field: 'p.PolicyLine', aggregate: 'GROUP_BY' },
        { field: 'c.CauseOfLoss', aggregate: 'GROUP_BY' },
        { field: 'c.ClaimID', aggregate: 'COUNT', alias: 'ClaimCount' },
        { field: 'c.PayoutAmount', aggregate: 'SUM', alias: 'TotalPayout', sort: 'DESC', sortOrder: 1 },
        { field: 'c.PayoutAmount', aggregate: 'AVG', alias: 'AvgSeverity' },
      ],
    }),
  }),
  lossRatio: makeSavedQuery({
    id: id('loss-ratio'),
    name: 'Loss Ratio by Policy Line',
    sql: LOSS_RATIO_SQL,
  }),
  heatmapPoints: makeSavedQuery({
    id: id('heatmap-points'),
    name: 'US Catastrophe & Claim Density Coordinates',
    sql: `
SELECT
  c.ClaimID,
  p.PolicyLine,
  c.CauseOfLoss,
  c.SeverityBand,
  c.State,
  c.Region,
  c.IncidentLat,
  c.IncidentLon,
  c.PayoutAmount
FROM Claims c
INNER JOIN Policies p ON p.PolicyID = c.PolicyID
WHERE c.PayoutAmount > 0
ORDER BY c.PayoutAmount DESC;`,
  }),
  underwritingKpis: makeSavedQuery({
    id: id('underwriting-kpis'),
    name: 'Monthly Underwriting & Personal Lines Mix KPIs',
    sql: `
SELECT
  SUBSTR(c.FiledDate, 1, 7) || '-01' AS MonthDate,
  COUNT(c.ClaimID) AS ClaimCount,
  ROUND(AVG(c.PayoutAmount), 2) AS AvgClaimSeverity,
  ROUND(100.0 * SUM(c.ClaimAmount)
    / NULLIF((SELECT SUM(AnnualPremium) / 12.0 FROM Policies), 0), 2) AS MonthlyLossRatioPct,
  ROUND(100.0 * SUM(CASE WHEN p.PolicyLine IN ('Auto', 'Homeowners') THEN 1 ELSE 0 END)
    / COUNT(c.ClaimID), 2) AS AutoPropertyMixPct
FROM Claims c
INNER JOIN Policies p ON p.PolicyID = c.PolicyID
GROUP BY SUBSTR(c.FiledDate, 1, 7)
ORDER BY MonthDate ASC;`,
  }),
}
