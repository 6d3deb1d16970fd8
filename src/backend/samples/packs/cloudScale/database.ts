/*
 * Draws the rows of five SaaS tables from one seeded random source. Accounts come first,
 * subscriptions are dealt out to them in turn, and invoices and tickets then pick from those rows,
 * so foreign keys point at rows that exist. An account's segment steers its channel and its plan,
 * and the plan sets the price and the billing rhythm that the invoices follow. The makers share
 * one generator, so an added, removed or moved draw shifts the values drawn after it.
 */
import {
  addDaysIso,
  createDaySampler,
  createSeasonalDateSampler,
  FIRST_DAY,
  generateDailyDates,
  isoQuarter,
} from '@/backend/samples/kit/days'
import { WORLD_CITIES_GEO } from '@/backend/samples/kit/hubs'
import { type Prng, pickInTurn, round2, weighBy, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom } from '@/backend/samples/kit/rows'
import { wordsOf } from '@/shared/wordsOf'
import { SAAS_PLANS } from './plans'
import { SCHEMA } from './schema'

const COMPANY_PREFIXES =
  wordsOf(`Northstar Redwood Meridian Summit Cascade Beacon Cobalt Keystone Vanguard Atlas Pinnacle Clearwater
  Crestline Ironwood Horizon Solstice Alder Sterling Evergreen Granite Heartland Bluewater Timberline Ridgeline
  Silverleaf Highland Kestrel Harborview Lumen Veridian`)

const COMPANY_SUFFIXES = wordsOf(
  'Cloud Systems BioTech Commerce Financial Labs Health Logistics Manufacturing Ventures Analytics Group',
)

/** A different name for each id, counted from 1. */
const nameCompany = (id: number): string => {
  // The suffix moves on after a full pass through the 30 prefixes: ids 1 to 30 give round 0, and
  // id 31 gives round 1 with the first prefix again. With 12 suffixes that makes 360 pairs, and
  // the id at the end keeps names distinct even past that.
  const round = Math.floor((id - 1) / COMPANY_PREFIXES.length)
  return `${pickInTurn(COMPANY_PREFIXES, id - 1)} ${pickInTurn(COMPANY_SUFFIXES, round)} Co #${id}`
}

const REGION_BOOSTS: Record<string, number> = { 'North America': 1.45, EMEA: 1.15 }
/**
 * A region without a boost keeps its city weight, while a weight of 10 in EMEA counts as 11.5.
 */
const HUBS = weighBy(WORLD_CITIES_GEO, ({ weight, region }) => weight * (REGION_BOOSTS[region] ?? 1))
const SEGMENTS = weighted({ Enterprise: 28, 'Mid-Market': 38, SMB: 34 })
const INDUSTRIES = ['FinTech', 'HealthTech', 'Retail Tech', 'Manufacturing', 'Logistics', 'Media']
const SIGNUP_DAYS = generateDailyDates('2023-06-01', '2026-10-15')

/**
 * The segment drawn for an account is the key here and in PLANS_BY_SEGMENT, so a new segment needs
 * an entry in both. The weights of each segment add up to 100 and can be read as percentages.
 */
const CHANNELS_BY_SEGMENT = {
  Enterprise: weighted({
    'Outbound Sales': 55,
    'Partner Referral': 26,
    'Inbound Marketing': 14,
    'PLG Self-Serve': 5,
  }),
  'Mid-Market': weighted({
    'Outbound Sales': 30,
    'Partner Referral': 12,
    'Inbound Marketing': 36,
    'PLG Self-Serve': 22,
  }),
  SMB: weighted({
    'Outbound Sales': 5,
    'Partner Referral': 9,
    'Inbound Marketing': 28,
    'PLG Self-Serve': 58,
  }),
}

const makeAccounts = (rng: Prng) =>
  makeRows(340, (id) => {
    const { region, country } = rng.pickWeighted(HUBS)
    const segment = rng.pickWeighted(SEGMENTS)
    return {
      AccountID: id,
      CompanyName: nameCompany(id),
      Segment: segment,
      Region: region,
      Country: country,
      AcquisitionChannel: rng.pickWeighted(CHANNELS_BY_SEGMENT[segment]),
      SignupDate: rng.pick(SIGNUP_DAYS),
      HealthScore: Math.round(rng.triangular(42, 81, 98)),
      Industry: rng.pick(INDUSTRIES),
    }
  })

type Account = ReturnType<typeof makeAccounts>[number]

/**
 * Plans that are not named are filtered out rather than given a weight of zero. The fallback to 0
 * is there for the type, since the filter has already left just the named plans.
 */
const weighPlans = (weights: Partial<Record<(typeof SAAS_PLANS)[number]['PlanName'], number>>) =>
  weighBy(
    SAAS_PLANS.filter(({ PlanName }) => PlanName in weights),
    ({ PlanName }) => weights[PlanName] ?? 0,
  )

const PLANS_BY_SEGMENT = {
  Enterprise: weighPlans({ Scale: 14, Enterprise: 44, 'Enterprise+': 42 }),
  'Mid-Market': weighPlans({ Growth: 28, Scale: 50, Enterprise: 22 }),
  SMB: weighPlans({ Starter: 44, Growth: 46, Scale: 10 }),
}

/**
 * Seven weekday weights with the low ones at both ends put the weekend first and last in the list.
 * The highest months are March, June, September and December, the ends of quarters.
 */
const drawStartDate = createSeasonalDateSampler(generateDailyDates(FIRST_DAY, '2026-11-25'), {
  weekdayWeights: [0.35, 1.15, 1.25, 1.28, 1.22, 1.12, 0.35],
  monthlyWeights: [0.95, 0.92, 1.28, 0.98, 1.02, 1.32, 0.94, 0.96, 1.35, 1.05, 1.12, 1.48],
  growthBias: 0.52,
})

const STATUSES = weighted({ Active: 78, Churned: 14, Trial: 5, 'Past Due': 3 })
const CHURN_REASONS = weighted({
  Pricing: 38,
  'Budget Cut': 24,
  'Missing Feature': 16,
  'Champion Left': 12,
  'Competitor Switch': 10,
})

const makeSubscriptions = (rng: Prng, accounts: Account[]) =>
  makeRows(460, (id) => {
    // Going through the accounts in turn gives all 340 a subscription, and the first 120 get a
    // second one.
    const { AccountID, Segment } = pickInTurn(accounts, id - 1)
    const plan = rng.pickWeighted(PLANS_BY_SEGMENT[Segment])
    const extraSeats = rng.int(0, plan.mostExtraSeats)
    // The included seats are covered by the base price, and just the extra ones are charged. Scale
    // with 10 extra seats costs 1650 + 10 * 32 = 1970 a month, which makes 45 seats and 23,640 a
    // year.
    const monthly = plan.BaseMRR + extraSeats * plan.SeatPrice
    const start = drawStartDate(rng)
    const status = rng.pickWeighted(STATUSES)
    // monthsBilled has no column in the Subscriptions table. It is carried on the row for
    // makeInvoices, which needs it for both the number and the size of invoices.
    return {
      SubscriptionID: id,
      AccountID,
      PlanID: plan.PlanID,
      StartDate: start,
      RenewalDate: addDaysIso(start, 365),
      Seats: plan.IncludedSeats + extraSeats,
      CurrentMRR: monthly,
      AnnualARR: monthly * 12,
      Status: status,
      monthsBilled: plan.BillingCycle === 'Annual' ? 12 : 1,
      ChurnReason: status === 'Churned' ? rng.pickWeighted(CHURN_REASONS) : 'None',
    }
  })

/** The peaks are the closes of quarters and years. */
const drawBusinessDay = createDaySampler({
  weekdayWeights: [0.42, 1.18, 1.24, 1.26, 1.22, 1.15, 0.45],
  monthlyWeights: [0.92, 0.94, 1.26, 1, 1.04, 1.3, 0.98, 1.02, 1.34, 1.08, 1.16, 1.45],
  growthBias: 0.68,
  peakDates: {
    '2024-06-28': 2.8,
    '2024-12-30': 3.2,
    '2025-06-30': 3.1,
    '2025-12-30': 3.6,
    '2026-06-30': 3.5,
    '2026-09-30': 3.8,
    '2026-11-30': 4.1,
  },
})

const INVOICE_TYPES = weighted({ Renewal: 56, 'New Business': 22, Expansion: 18, Contraction: 4 })
const INVOICE_STATUSES = weighted({ Paid: 91, Open: 6, Void: 3 })

/**
 * The lowest and highest share of the billed period that an invoice of each type may come to. The
 * const assertion keeps each entry a pair, so taking it apart yields two numbers.
 */
const BILLED_SHARES = {
  Renewal: [0.96, 1.08],
  'New Business': [0.95, 1.25],
  Expansion: [0.25, 0.65],
  Contraction: [0.55, 0.85],
} as const

/** A plan that is billed once a year gets one invoice for several of the others, and a larger one. */
const makeInvoices = (rng: Prng, subscriptions: ReturnType<typeof makeSubscriptions>) => {
  // A subscription billed monthly is 3.5 times as likely to be drawn for an invoice as one billed
  // yearly.
  const billed = weighBy(subscriptions, ({ monthsBilled }) => (monthsBilled > 1 ? 1 : 3.5))
  return makeRows(2350, (id) => {
    const { SubscriptionID, AccountID, CurrentMRR, monthsBilled } = rng.pickWeighted(billed)
    const day = drawBusinessDay(rng)
    const type = rng.pickWeighted(INVOICE_TYPES)
    const [least, most] = BILLED_SHARES[type]
    // A yearly Scale renewal without extra seats falls between 12 * 1650 * 0.96 = 19,008 and 12 *
    // 1650 * 1.08 = 21,384. The floor of 99 catches small expansions: a quarter of a Starter month
    // is 49.75 and is raised to 99.
    return {
      InvoiceID: id,
      SubscriptionID,
      AccountID,
      InvoiceDate: day,
      InvoiceMonth: day.slice(0, 7),
      InvoiceQuarter: isoQuarter(day),
      InvoiceType: type,
      Status: rng.pickWeighted(INVOICE_STATUSES),
      Amount: Math.max(99, round2(monthsBilled * CurrentMRR * rng.float(least, most, 2))),
    }
  })
}

const SEVERITIES = weighted({ P1: 8, P2: 22, P3: 44, P4: 26 })
const RESOLUTION_HOURS = { P1: [1.2, 6.5], P2: [3.5, 16], P3: [6, 44], P4: [6, 44] } as const
const TOPICS = ['SSO & Security', 'API Rate Limits', 'Billing', 'Data Sync', 'Performance']

const makeTickets = (rng: Prng, accounts: Account[]) =>
  makeRows(780, (id) => {
    // Accounts are picked at random here, not in turn, so one may have several tickets and another
    // none.
    const { AccountID } = rng.pick(accounts)
    const severity = rng.pickWeighted(SEVERITIES)
    const [least, most] = RESOLUTION_HOURS[severity]
    return {
      TicketID: id,
      AccountID,
      Severity: severity,
      ResolutionHours: rng.float(least, most, 1),
      CSATScore: severity === 'P1' ? rng.float(3.4, 4.9, 1) : rng.float(3.9, 5, 1),
      CreatedDate: drawBusinessDay(rng),
      Topic: rng.pick(TOPICS),
    }
  })

/**
 * The properties are evaluated in the order written, so invoices draw before tickets, and swapping
 * the two would change the data of both. The keys are the table names of the schema.
 */
export const seedSaasDatabase = seedFrom({ seed: 'saas-subscriptions:v1', schema: SCHEMA }, (rng) => {
  const accounts = makeAccounts(rng)
  const subscriptions = makeSubscriptions(rng, accounts)
  return {
    Plans: SAAS_PLANS,
    Accounts: accounts,
    Subscriptions: subscriptions,
    Invoices: makeInvoices(rng, subscriptions),
    SupportTickets: makeTickets(rng, accounts),
  }
})
