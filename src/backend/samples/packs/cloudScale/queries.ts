import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { SAAS_SLUG } from '@/backend/samples/packs/slugs'
import { ACTIVE_SUBSCRIPTIONS_SQL, PAID_INVOICES_SQL } from './schema'

const id = itemIdsOf(SAAS_SLUG).query

export const SAAS_QUERIES = {
  arrBreakdown: makeSavedQuery({
    id: id('arr-breakdown'),
    name: 'Active ARR by Plan, Segment & Region',
    sql: `
SELECT
  p.PlanName AS "Plan",
  a.Segment, a.Region, a.AcquisitionChannel, a.Industry, s.StartDate, s.Seats,
  ROUND(s.CurrentMRR, 2) AS CurrentMRR,
  ROUND(s.AnnualARR, 2) AS AnnualARR
${ACTIVE_SUBSCRIPTIONS_SQL};`,
    queryGraphIr: makeWizardIr({
      tables: [
        { name: 'Subscriptions', alias: 's' },
        { name: 'Accounts', alias: 'a' },
        { name: 'Plans', alias: 'p' },
      ],
      joins: [
        { source: 's.AccountID', target: 'a.AccountID' },
        { source: 's.PlanID', target: 'p.PlanID' },
      ],
      columns: [
        { field: 'p.PlanName', alias: 'Plan' },
        'a.Segment',
        'a.Region',
        'a.AcquisitionChannel',
        'a.Industry',
        's.StartDate',
        's.Seats',
        's.CurrentMRR',
        's.AnnualARR',
        { field: 's.Status', aggregate: 'WHERE', criteria: "= 'Active'", show: false },
      ],
    }),
  }),
  supportHealth: makeSavedQuery({
    id: id('support-health'),
    name: 'Support Resolution & CSAT by Segment',
    sql: `
SELECT
  a.Segment, t.Severity, t.Topic,
  COUNT(t.TicketID) AS Tickets,
  ROUND(AVG(t.ResolutionHours), 1) AS AvgResolutionHrs,
  ROUND(AVG(t.CSATScore), 2) AS AvgCSAT
FROM SupportTickets t
INNER JOIN Accounts a ON a.AccountID = t.AccountID
GROUP BY a.Segment, t.Severity, t.Topic
ORDER BY Tickets DESC;`,
    queryGraphIr: makeWizardIr({
      tables: [
        { name: 'SupportTickets', alias: 't' },
        { name: 'Accounts', alias: 'a' },
      ],
      joins: [{ source: 't.AccountID', target: 'a.AccountID' }],
      columns: [
        { field: 'a.Segment', aggregate: 'GROUP_BY' },
        { field: 't.Severity', aggregate: 'GROUP_BY' },
        { field: 't.Topic', aggregate: 'GROUP_BY' },
        { field: 't.TicketID', aggregate: 'COUNT', alias: 'Tickets', sort: 'DESC', sortOrder: 1 },
        { expression: 'ROUND(AVG(t.ResolutionHours), 1)', alias: 'AvgResolutionHrs' },
        { expression: 'ROUND(AVG(t.CSATScore), 2)', alias: 'AvgCSAT' },
      ],
    }),
  }),
  mrrTrend: makeSavedQuery({
    id: id('mrr-trend'),
    name: 'Monthly Billed Revenue',
    sql: `
SELECT
  InvoiceMonth AS Month,
  COUNT(InvoiceID) AS PaidInvoices,
  ROUND(SUM(Amount), 2) AS MonthlyMRR,
  ROUND(SUM(CASE WHEN InvoiceType = 'Expansion' THEN Amount ELSE 0 END), 2) AS ExpansionMRR
FROM Invoices
WHERE Status = 'Paid'
GROUP BY InvoiceMonth
ORDER BY Month ASC;`,
  }),
  planQuarter: makeSavedQuery({
    id: id('plan-quarter'),
    name: 'Quarterly Revenue by Plan Tier',
    sql: `
SELECT
  i.InvoiceQuarter AS Quarter,
  p.PlanName AS "Plan",
  COUNT(i.InvoiceID) AS Invoices,
  ROUND(SUM(i.Amount), 2) AS Revenue
${PAID_INVOICES_SQL}
GROUP BY i.InvoiceQuarter, p.PlanName
ORDER BY Quarter ASC;`,
  }),
  churnAndMix: makeSavedQuery({
    id: id('scorecard-kpis'),
    name: 'Quarterly Churn & Enterprise Mix',
    sql: `
SELECT
  SUBSTR(s.StartDate, 1, 4) || '-' || CASE
    WHEN CAST(SUBSTR(s.StartDate, 6, 2) AS INTEGER) <= 3 THEN '01-01'
    WHEN CAST(SUBSTR(s.StartDate, 6, 2) AS INTEGER) <= 6 THEN '04-01'
    WHEN CAST(SUBSTR(s.StartDate, 6, 2) AS INTEGER) <= 9 THEN '07-01'
    ELSE '10-01'
  END AS QuarterDate,
  ROUND(100.0 * SUM(CASE WHEN s.Status = 'Churned' THEN 1 ELSE 0 END) / COUNT(s.SubscriptionID), 1) AS LogoChurnPct,
  ROUND(100.0 * SUM(CASE WHEN s.Status = 'Active' AND a.Segment = 'Enterprise' THEN s.AnnualARR ELSE 0 END)
    / SUM(CASE WHEN s.Status = 'Active' THEN s.AnnualARR END), 1) AS EnterpriseArrMixPct
FROM Subscriptions s
INNER JOIN Accounts a ON a.AccountID = s.AccountID
GROUP BY QuarterDate
HAVING SUM(CASE WHEN s.Status = 'Active' THEN s.AnnualARR END) > 0
ORDER BY QuarterDate ASC;`,
  }),
}
