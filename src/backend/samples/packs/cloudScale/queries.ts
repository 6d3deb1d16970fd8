/*
 * Holds the saved SQL queries that the insights use as sources by key. Three of them build on the
 * joins shared with the schema's views, so the meaning of active and paid stays the same in both
 * places.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { SAAS_SLUG } from '@/backend/samples/packs/slugs'
import { ACTIVE_SUBSCRIPTIONS_SQL, PAID_INVOICES_SQL } from './schema'

/**
 * Column aliases are the field names that the insights refer to. In scorecard-kpis a subscription
 * counts towards the quarter it started in: a start on 2025-05-14 has month 5 and falls under
 * 2025-04-01, a full date that can serve as a trend date. The churn rate divides by all
 * subscriptions of that quarter, the Enterprise mix by active revenue alone. A quarter without
 * active revenue has a null sum there, and the HAVING clause drops it, so the division has a
 * positive divisor in the rows that remain.
 */
export const queries = queriesOf(SAAS_SLUG, {
  'arr-breakdown': {
    name: 'Active ARR by Plan, Segment & Region',
    sql: `
SELECT
  p.PlanName AS "Plan",
  a.Segment, a.Region, a.AcquisitionChannel, a.Industry, s.StartDate, s.Seats,
  ROUND(s.CurrentMRR, 2) AS CurrentMRR,
  ROUND(s.AnnualARR, 2) AS AnnualARR
${ACTIVE_SUBSCRIPTIONS_SQL};`,
    canvas: `
SELECT
  p.PlanName AS Plan,
  a.Segment, a.Region, a.AcquisitionChannel, a.Industry, s.StartDate, s.Seats, s.CurrentMRR, s.AnnualARR
${ACTIVE_SUBSCRIPTIONS_SQL}`,
  },
  'support-health': {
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
    canvas: true,
  },
  'mrr-trend': {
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
  },
  'plan-quarter': {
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
  },
  'scorecard-kpis': {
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
  },
})
