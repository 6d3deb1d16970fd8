/*
 * Generates the bank sample's rows from one seeded random stream, in the order branches,
 * borrowers, loans, payments, as each step picks from the one before. A borrower's credit tier
 * carries through: it shapes score and income, then the product, size, rate and default chance of
 * the loans, and a loan's status in turn shapes its payments. Changing the number or order of
 * draws alters the values that follow.
 */
import {
  addDaysIso,
  createDaySampler,
  isoQuarter,
  LAST_DAY,
  spreadOverLastYear,
} from '@/backend/samples/kit/days'
import { buildUsGeoPool } from '@/backend/samples/kit/hubs'
import { byWeight, jitterCoord, type Prng, pickInTurn, round2, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom } from '@/backend/samples/kit/rows'
import { drawFinanceName } from '@/backend/samples/packs/people'
import { MERIDIAN_LOAN_PRODUCTS, PRINCIPAL_BY_TYPE } from './products'
import { SCHEMA } from './schema'

const MERIDIAN_BRANCH_TYPES = weighted({
  'Flagship Metro': 32,
  'Commercial Hub': 28,
  'Suburban Retail': 24,
  'Digital Desk': 16,
})

/** Deposits are in millions of dollars. */
const BRANCH_TRAITS = {
  'Flagship Metro': { suffix: 'Center', deposits: [210, 480] },
  'Commercial Hub': { suffix: 'Commercial', deposits: [160, 390] },
  'Suburban Retail': { suffix: 'Center', deposits: [55, 195] },
  'Digital Desk': { suffix: 'Direct', deposits: [55, 195] },
} as const

/**
 * The first ten branches are Flagship Metro and the next ten Commercial Hub, so both types are
 * present whatever the seed; a type is drawn only from the twenty-first on.
 */
const makeBranches = (rng: Prng) =>
  buildUsGeoPool(36).map(({ city, state, region, lat, lon }, index) => {
    const type =
      index < 10 ? 'Flagship Metro' : index < 20 ? 'Commercial Hub' : rng.pickWeighted(MERIDIAN_BRANCH_TYPES)
    const { suffix, deposits } = BRANCH_TRAITS[type]
    return {
      BranchID: index + 1,
      BranchName: `Meridian ${city} ${suffix} #${index + 1}`,
      BranchType: type,
      City: city,
      State: state,
      Region: region,
      Latitude: jitterCoord(rng, lat, 0.04),
      Longitude: jitterCoord(rng, lon, 0.05),
      ManagerName: drawFinanceName(rng),
      DepositBaseM: rng.float(deposits[0], deposits[1], 1),
    }
  })

const MERIDIAN_CREDIT_TIERS = weighted({ Prime: 40, 'Commercial A': 22, 'Near-Prime': 24, Subprime: 14 })

/** `risk` is the chance of the worse band, then the worse band and the better one. */
const TIER_TRAITS = {
  Prime: {
    score: [740, 835],
    income: [98_000, 290_000],
    risk: [0, 'Low Risk', 'Low Risk'],
    scale: 1.15,
    spread: -0.35,
    defaults: 0.35,
  },
  'Commercial A': {
    score: [715, 815],
    income: [185_000, 640_000],
    risk: [0.25, 'Moderate Risk', 'Low Risk'],
    scale: 1.32,
    spread: -0.15,
    defaults: 0.85,
  },
  'Near-Prime': {
    score: [640, 735],
    income: [62_000, 145_000],
    risk: [0.42, 'Elevated Risk', 'Moderate Risk'],
    scale: 0.92,
    spread: 0.95,
    defaults: 1.5,
  },
  Subprime: {
    score: [540, 639],
    income: [42_000, 88_000],
    risk: [0.55, 'Watchlist', 'Elevated Risk'],
    scale: 0.72,
    spread: 2.85,
    defaults: 3.1,
  },
} as const

const makeBorrowers = (rng: Prng, branches: ReturnType<typeof makeBranches>) =>
  makeRows(450, (id) => {
    // The first borrowers take one branch each, so no branch is left without a borrower. After
    // that, 58% of draws are confined to the first 18 branches, and the rest choose among all of
    // them.
    const { BranchID, BranchType, State, Region } =
      branches[id - 1] ?? rng.pick(rng.chance(0.58) ? branches.slice(0, 18) : branches)
    // A Commercial Hub borrower who misses the 45% chance can still draw the tier by weight, so
    // the overall chance there is 0.45 + 0.55 * 0.22 = 0.571.
    const tier =
      BranchType === 'Commercial Hub' && rng.chance(0.45)
        ? 'Commercial A'
        : rng.pickWeighted(MERIDIAN_CREDIT_TIERS)
    const { score, income, risk } = TIER_TRAITS[tier]
    return {
      BorrowerID: id,
      BranchID,
      CreditTier: tier,
      CreditScore: rng.int(score[0], score[1]),
      AnnualIncome: rng.float(income[0], income[1], 0),
      RiskBand: rng.chance(risk[0]) ? risk[1] : risk[2],
      FullName: drawFinanceName(rng),
      State,
      Region,
      CustomerSince: addDaysIso('2018-01-15', rng.int(0, 2200)),
    }
  })

/**
 * Filters the product list, so the result keeps that list's order and an id that is not in it is
 * ignored.
 */
const productsOf = (...ids: number[]) =>
  MERIDIAN_LOAN_PRODUCTS.filter(({ ProductID }) => ids.includes(ProductID))

const ALL_PRODUCTS = byWeight(MERIDIAN_LOAN_PRODUCTS)
const BUSINESS_PRODUCTS = productsOf(3, 4, 5, 6)
const RISKY_PRODUCTS = productsOf(6, 8, 11, 12)

/**
 * Commercial A and Subprime borrowers lean towards their own product groups; when the chance
 * fails, they draw from the full weighted list like everyone else and may still land on one of
 * those products.
 */
const drawProduct = (rng: Prng, tier: keyof typeof TIER_TRAITS) => {
  if (tier === 'Commercial A' && rng.chance(0.55)) return rng.pick(BUSINESS_PRODUCTS)
  if (tier === 'Subprime' && rng.chance(0.6)) return rng.pick(RISKY_PRODUCTS)
  return rng.pickWeighted(ALL_PRODUCTS)
}

const drawOriginationDate = createDaySampler({
  weekdayWeights: [0.35, 1.15, 1.25, 1.25, 1.2, 1.15, 0.45],
  monthlyWeights: [0.85, 0.9, 1.1, 1.15, 1.25, 1.3, 1.15, 1.1, 1.05, 1.15, 1.1, 1.2],
  growthBias: 0.65,
  peakDates: {
    '2025-06-30': 2.8,
    '2025-09-30': 2.6,
    '2025-12-15': 3,
    '2026-03-31': 2.9,
    '2026-06-30': 3.2,
    '2026-09-30': 3.1,
  },
})

/**
 * Gives the earliest loan ids their dates; once this list runs out, makeLoans falls back to the
 * weighted sampler.
 */
const EVEN_DATES = spreadOverLastYear(265)

const LARGE_STATES = ['CA', 'NY', 'TX', 'FL', 'IL']

/**
 * The checks run in sequence, so later chances apply only to what is left. At a default chance of
 * 0.2, 11% are Defaulted, 9% are 90+ Delinquent, and 0.8 * 0.18 = 14.4% are 30-Day Late. Only
 * loans from before September 2024 can be Paid Off.
 */
const drawStatus = (rng: Prng, defaultChance: number, originated: string) => {
  if (rng.chance(defaultChance)) return rng.chance(0.55) ? 'Defaulted' : '90+ Delinquent'
  if (rng.chance(0.9 * defaultChance)) return '30-Day Late'
  return originated < '2024-09-01' && rng.chance(0.22) ? 'Paid Off' : 'Current'
}

const makeLoans = (rng: Prng, borrowers: ReturnType<typeof makeBorrowers>) =>
  makeRows(1150, (id) => {
    // Loans go round the borrowers in turn: 1150 loans over 450 borrowers give the first 250 three
    // loans and the other 200 two.
    const { BorrowerID, BranchID, CreditTier, State } = pickInTurn(borrowers, id - 1)
    const { scale, spread, defaults } = TIER_TRAITS[CreditTier]
    const { ProductID, LoanType, BaseAprPct, DefaultLossRatePct } = drawProduct(rng, CreditTier)
    const day = EVEN_DATES[id - 1] ?? drawOriginationDate(rng)
    // A draw of 100,000 for a Prime borrower becomes 100,000 * 1.15 * 1.18 = 135,700 in a large
    // state and 109,250 elsewhere.
    const principal = round2(
      rng.triangular(...PRINCIPAL_BY_TYPE[LoanType]) * scale * (LARGE_STATES.includes(State) ? 1.18 : 0.95),
    )
    const lossRate = DefaultLossRatePct / 100
    // For a product with a 2% loss rate, a Subprime borrower's default chance is 0.02 * 3.1 * 2.1
    // = 0.1302. At 7% the result would be 0.4557, so the cap of 0.42 applies.
    const status = drawStatus(rng, Math.min(0.42, lossRate * defaults * 2.1), day)
    const isDefaulted = status === 'Defaulted' || status === '90+ Delinquent'
    const unpaidShare = isDefaulted ? rng.float(0.76, 0.96, 2) : rng.float(0.52, 0.94, 2)
    const outstanding = status === 'Paid Off' ? 0 : round2(principal * unpaidShare)
    // On a balance of 80,000 the expected loss is 38,400 when defaulted, 11,200 when 30 days late,
    // and 880 for a current loan with a 2% loss rate. A paid-off loan has no balance and so no
    // loss.
    const lossShare = isDefaulted ? 0.48 : status === '30-Day Late' ? 0.14 : lossRate * 0.55
    return {
      LoanID: id,
      BorrowerID,
      BranchID,
      ProductID,
      OriginationDate: day,
      OriginationQuarter: isoQuarter(day),
      PrincipalAmount: principal,
      InterestRatePct: round2(BaseAprPct + spread + rng.float(-0.3, 0.35, 2)),
      OutstandingBalance: outstanding,
      ExpectedLossAmount: round2(outstanding * lossShare),
      LoanStatus: status,
      IsDefaulted: Number(isDefaulted),
    }
  })

type Loan = ReturnType<typeof makeLoans>[number]

const MERIDIAN_PAYMENT_CHANNELS = weighted({ ACH: 52, 'Mobile App': 26, Wire: 13, Branch: 9 })

/**
 * A defaulted loan never shows an On Time payment, and a loan in good standing always does.
 */
const drawPaymentStatus = (rng: Prng, { IsDefaulted, LoanStatus }: Loan) => {
  if (IsDefaulted) return rng.chance(0.5) ? 'Late' : 'Partial'
  return LoanStatus === '30-Day Late' && rng.chance(0.35) ? 'Late' : 'On Time'
}

const makePayments = (rng: Prng, loans: Loan[]) =>
  makeRows(2800, (id) => {
    const loan = pickInTurn(loans, id - 1)
    // Counts the passes over the loans: ids 1 to 1150 are first payments, 1151 to 2300 second
    // ones, and the remaining 500 third ones.
    const cycle = Math.ceil(id / loans.length)
    // Every third id slips by two weeks. Payment 1152 is in cycle 2 and divisible by 3, so it
    // falls 60 + 14 = 74 days after origination.
    const due = addDaysIso(loan.OriginationDate, 30 * cycle + (id % 3 === 0 ? 14 : 0))
    // One month of simple interest on the original principal, not the outstanding balance: 120,000
    // at 6% gives 600.
    const interest = round2((loan.PrincipalAmount * loan.InterestRatePct) / 100 / 12)
    const principal = round2(loan.PrincipalAmount * rng.float(0.008, 0.022, 4))
    // A due date past LAST_DAY is moved to 1 to 28 days before it, so no payment lies beyond the
    // sample's last day.
    return {
      PaymentID: id,
      LoanID: loan.LoanID,
      PaymentDate: due > LAST_DAY ? addDaysIso(LAST_DAY, -rng.int(1, 28)) : due,
      PaymentAmount: round2(interest + principal),
      PrincipalPaid: principal,
      InterestPaid: interest,
      PaymentChannel: rng.pickWeighted(MERIDIAN_PAYMENT_CHANNELS),
      PaymentStatus: drawPaymentStatus(rng, loan),
    }
  })

/**
 * The correction sums Loans per product, so it depends on the loan rows being in place; funded
 * principal of 12,340,000 becomes a TargetVolumeM of 12.3.
 */
export const seedMeridianBankDatabase = seedFrom(
  {
    seed: 'financial-banking:v1',
    schema: SCHEMA,
    // A product's volume is what was funded of it.
    corrections: `UPDATE LoanProducts SET TargetVolumeM =
    (SELECT ROUND(SUM(PrincipalAmount) / 1e6, 1) FROM Loans WHERE ProductID = LoanProducts.ProductID)`,
  },
  (rng) => {
    const branches = makeBranches(rng)
    const borrowers = makeBorrowers(rng, branches)
    const loans = makeLoans(rng, borrowers)
    return {
      Branches: branches,
      LoanProducts: MERIDIAN_LOAN_PRODUCTS,
      Borrowers: borrowers,
      Loans: loans,
      Payments: makePayments(rng, loans),
    }
  },
)
