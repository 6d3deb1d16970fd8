/*
 * Holds the saved queries of the insurance sample, each keyed by an id and bound to the pack's
 * slug. An entry keeps its SQL under `canvas` or `sql`. The loss ratio text is imported from the
 * schema, where it also defines a view, so the two give the same figures.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { SHIELDPOINT_SLUG } from '@/backend/samples/packs/slugs'
import { LOSS_RATIO_SQL } from './schema'

/**
 * In `underwriting-kpis`, the claim amounts of a month are divided by a twelfth of the annual
 * premium of all policies: claims of 50,000 against annual premiums of 1,200,000 give 50.00.
 * `NULLIF` yields NULL instead of dividing by zero. This ratio uses `ClaimAmount`, while
 * `loss-ratio` uses `PayoutAmount`.
 */
export const queries = queriesOf(SHIELDPOINT_SLUG, {
  'severity-decomp': {
    name: 'Claims Severity Root-Cause Dataset',
    canvas: `
SELECT
  c.ClaimID, p.PolicyLine, c.CauseOfLoss, c.Region, c.State, c.SeverityBand, a.ChannelTier, c.FiledDate,
  c.ClaimAmount, c.PayoutAmount, c.ClaimStatus
FROM Claims c
INNER JOIN Policies p ON c.PolicyID = p.PolicyID
INNER JOIN Agents a ON p.AgentID = a.AgentID`,
  },
  'line-cause-pivot': {
    name: 'Policy Line × Cause of Loss Severity',
    canvas: `
SELECT
  p.PolicyLine, c.CauseOfLoss,
  COUNT(c.ClaimID) AS ClaimCount,
  SUM(c.PayoutAmount) AS TotalPayout,
  AVG(c.PayoutAmount) AS AvgSeverity
FROM Claims c
INNER JOIN Policies p ON c.PolicyID = p.PolicyID
GROUP BY p.PolicyLine, c.CauseOfLoss
ORDER BY TotalPayout DESC`,
  },
  'loss-ratio': {
    name: 'Loss Ratio by Policy Line',
    sql: LOSS_RATIO_SQL,
  },
  'heatmap-points': {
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
  },
  'underwriting-kpis': {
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
  },
})
