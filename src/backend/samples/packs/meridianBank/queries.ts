import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { MERIDIAN_SLUG } from '@/backend/samples/packs/slugs'
import { STATE_PORTFOLIO_SQL } from './schema'

const id = itemIdsOf(MERIDIAN_SLUG).query

export const MERIDIAN_QUERIES = {
  portfolioDecomp: makeSavedQuery({
    id: id('portfolio-decomp'),
    name: 'Loan Portfolio & Risk Attribution',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't_loans', name: 'Loans', alias: 'l' },
        { id: 't_prod', name: 'LoanProducts', alias: 'p' },
        { id: 't_borr', name: 'Borrowers', alias: 'b' },
        { id: 't_br', name: 'Branches', alias: 'br' },
      ],
      joins: [
        { source: 'l.ProductID', target: 'p.ProductID' },
        { source: 'l.BorrowerID', target: 'b.BorrowerID' },
        { source: 'l.BranchID', target: 'br.BranchID' },
      ],
      columns: [
        'l.LoanID',
        'p.LoanType',
        'p.ProductName',
        'b.CreditTier',
        'b.RiskBand',
        'br.State',
        'br.Region',
        'br.BranchType',
        'l.OriginationQuarter',
        'l.OriginationDate',
        'l.PrincipalAmount',
        'l.OutstandingBalance',
        'l.ExpectedLossAmount',
        'l.LoanStatus',
        'l.IsDefaulted',
      ],
    }),
  }),
  creditQuarter: makeSavedQuery({
    id: id('credit-quarter'),
    name: 'Quarterly Funded Volume by Credit Tier',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't_loans', name: 'Loans', alias: 'l' },
        { id: 't_borr', name: 'Borrowers', alias: 'b' },
        { id: 't_prod', name: 'LoanProducts', alias: 'p' },
      ],
      joins: [
        { source: 'l.BorrowerID', target: 'b.BorrowerID' },
        { source: 'l.ProductID', target: 'p.ProductID' },
      ],
      columns: [
        { field: 'l.OriginationQuarter', aggregate: 'GROUP_BY', sort: 'ASC', sortOrder: 1 },
        { field: 'b.CreditTier', aggregate: 'GROUP_BY', sort: 'ASC', sortOrder: 2 },
        { field: 'l.LoanID', aggregate: 'COUNT', alias: 'LoanCount' },
        { field: 'l.PrincipalAmount', aggregate: 'SUM', alias: 'FundedVolume' },
        { field: 'l.OutstandingBalance', aggregate: 'SUM', alias: 'OutstandingBalance' },
      ],
    }),
  }),
  statePortfolio: makeSavedQuery({
    id: id('state-portfolio'),
    name: 'US State Loan Portfolio & Delinquency',
    sql: STATE_PORTFOLIO_SQL,
  }),
  productDefaults: makeSavedQuery({
    id: id('product-defaults'),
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
  }),
  creditHealthKpis: makeSavedQuery({
    id: id('credit-health-kpis'),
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
  }),
}
