/*
 * Holds the loan product catalogue and the principal range of each loan type. The two are tied by
 * the LoanType text: the workbook takes its row labels from the keys of the ranges and matches
 * them against the products' LoanType, so a spelling that differs would leave a row with no
 * products.
 */
import { tableOf } from '@/backend/samples/kit/rows'

/** The least, likeliest and largest principal, in dollars. */
export const PRINCIPAL_BY_TYPE = {
  Mortgage: [220_000, 415_000, 890_000],
  'Commercial Term': [180_000, 520_000, 1_350_000],
  'Small Business': [65_000, 185_000, 480_000],
  'Auto Loan': [22_000, 41_000, 78_000],
  HELOC: [45_000, 115_000, 260_000],
  'Personal Loan': [12_000, 28_000, 62_000],
} satisfies Record<string, [number, number, number]>

/**
 * Rates are in percent points, so 6.45 means 6.45%, and TargetVolumeM is in millions. ProductID
 * comes from the position in the list, 1 to 12, so inserting a row in the middle renumbers those
 * after it. The weight field has no column in the LoanProducts table.
 */
export const MERIDIAN_LOAN_PRODUCTS = tableOf(
  [
    'ProductCode',
    'ProductName',
    'LoanType',
    'BaseAprPct',
    'CostOfFundsPct',
    'DefaultLossRatePct',
    'TermMonths',
    'MinCreditScore',
    'TargetVolumeM',
    'weight',
  ],
  [
    ['MTG-30F', '30-Yr Fixed Residential Mortgage', 'Mortgage', 6.45, 3.95, 0.45, 360, 660, 42, 22],
    ['MTG-15F', '15-Yr Prime Jumbo Mortgage', 'Mortgage', 6.1, 3.85, 0.35, 180, 720, 28.5, 12],
    ['CRE-TRM', 'Commercial Real Estate Term', 'Commercial Term', 7.65, 4.35, 1.4, 120, 700, 36, 14],
    ['CIB-EQP', 'Commercial Equipment Facility', 'Commercial Term', 7.9, 4.45, 1.65, 84, 680, 21, 9],
    ['SBA-7A', 'SBA 7(a) Growth Loan', 'Small Business', 8.85, 4.55, 2.85, 120, 650, 19.5, 11],
    ['SBA-WKC', 'Small Business Working Capital', 'Small Business', 9.65, 4.6, 3.75, 60, 620, 14, 9],
    ['AUT-NEW', 'New Vehicle Prime Auto', 'Auto Loan', 6.8, 4.1, 1.15, 60, 660, 18, 11],
    ['AUT-USD', 'Pre-Owned Flexible Auto', 'Auto Loan', 8.95, 4.25, 2.9, 72, 590, 12.5, 8],
    ['HLC-VAR', 'Premier Home Equity Line', 'HELOC', 7.5, 4.15, 0.85, 120, 680, 16.5, 9],
    ['HLC-FIX', 'Fixed-Rate Home Equity Loan', 'HELOC', 7.25, 4.05, 0.7, 180, 690, 11, 6],
    ['PRS-CON', 'Debt Consolidation Unsecured', 'Personal Loan', 11.4, 4.5, 4.95, 48, 610, 10.5, 8],
    ['PRS-EXP', 'Express Personal Installment', 'Personal Loan', 13.85, 4.65, 6.8, 36, 560, 8, 7],
  ],
).map((product, index) => ({ ProductID: index + 1, ...product }))
