/*
 * Defines the saved queries behind the insights, each under a key that the insights use to look it
 * up. Two give their SQL as canvas and three as sql, one of which is the text shared with a
 * database view. The column aliases are a contract, since measures, axes and tooltips name them as
 * strings.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { MERIDIAN_SLUG } from '@/backend/samples/packs/slugs'
import { STATE_PORTFOLIO_SQL } from './schema'

/**
 * Rates multiply by 100.0 before dividing, which avoids integer division: 3 defaults among 40
 * loans give 7.5, not 0. Inner joins mean each group holds at least one loan, so the divisor is
 * not zero. The monthly query cuts '2025-03-14' to '2025-03' and appends '-01', giving a real date
 * that sorts in time order. Its delinquency ratio counts defaulted loans as well as late ones.
 */
export const queries = queriesOf(MERIDIAN_SLUG, {
  'portfolio-decomp': {
    name: 'Loan Portfolio & Risk Attribution',
    canvas: `
SELECT
  l.LoanID, p.LoanType, p.ProductName, b.CreditTier, b.RiskBand, br.State, br.Region, br.BranchType,
  l.OriginationQuarter, l.OriginationDate, l.PrincipalAmount, l.OutstandingBalance, l.ExpectedLossAmount,
  l.LoanStatus, l.IsDefaulted
FROM Loans l
INNER JOIN LoanProducts p ON l.ProductID = p.ProductID
INNER JOIN Borrowers b ON l.BorrowerID = b.BorrowerID
INNER JOIN Branches br ON l.BranchID = br.BranchID`,
  },
  'credit-quarter': {
    name: 'Quarterly Funded Volume by Credit Tier',
    canvas: `
SELECT
  l.OriginationQuarter, b.CreditTier,
  COUNT(l.LoanID) AS LoanCount,
  SUM(l.PrincipalAmount) AS FundedVolume,
  SUM(l.OutstandingBalance) AS OutstandingBalance
FROM Loans l
INNER JOIN Borrowers b ON l.BorrowerID = b.BorrowerID
INNER JOIN LoanProducts p ON l.ProductID = p.ProductID
GROUP BY l.OriginationQuarter, b.CreditTier
ORDER BY l.OriginationQuarter ASC, b.CreditTier ASC`,
  },
  'state-portfolio': {
    name: 'US State Loan Portfolio & Delinquency',
    sql: STATE_PORTFOLIO_SQL,
  },
  'product-defaults': {
    name: 'Default Rate & Loss Exposure by Loan Type',
    sql: `
SELECT
  p.LoanType,
  COUNT(l.LoanID) AS LoanCount,
  ROUND(SUM(l.PrincipalAmount), 2) AS TotalFunded,
  SUM(l.IsDefaulted) AS DefaultCount,
  ROUND(100.0 * SUM(l.IsDefaulted) / COUNT(l.LoanID), 2) AS DefaultRatePct,
  ROUND(SUM(l.ExpectedLossAmount), 2) AS ExpectedLoss
FROM Loans l
INNER JOIN LoanProducts p ON p.ProductID = l.ProductID
GROUP BY p.LoanType
ORDER BY DefaultRatePct DESC;`,
  },
  'credit-health-kpis': {
    name: 'Monthly Credit Quality & Prime Mix KPIs',
    sql: `
SELECT
  SUBSTR(l.OriginationDate, 1, 7) || '-01' AS MonthDate,
  COUNT(l.LoanID) AS LoanCount,
  ROUND(SUM(l.PrincipalAmount), 2) AS FundedVolume,
  ROUND(AVG(l.InterestRatePct), 2) AS AvgAprPct,
  ROUND(100.0 * SUM(l.IsDefaulted) / COUNT(l.LoanID), 2) AS DefaultRatePct,
  ROUND(100.0 * SUM(CASE WHEN l.LoanStatus IN ('Defaulted', '90+ Delinquent', '30-Day Late') THEN 1 ELSE 0 END)
    / COUNT(l.LoanID), 2) AS DelinquencyRatioPct,
  ROUND(100.0 * SUM(CASE WHEN b.CreditTier IN ('Prime', 'Commercial A') THEN 1 ELSE 0 END)
    / COUNT(l.LoanID), 2) AS PrimeCreditMixPct
FROM Loans l
INNER JOIN Borrowers b ON b.BorrowerID = l.BorrowerID
GROUP BY SUBSTR(l.OriginationDate, 1, 7)
ORDER BY MonthDate ASC;`,
  },
})
