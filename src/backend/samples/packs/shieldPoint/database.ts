/*
 * Fills the insurance database from a fixed seed. Policies join a holder to an agent, claims are
 * drawn from policies and adjustments from claims, so each step needs the rows of the one before.
 * All but the agents share one random stream, which makes the order of draws part of the result:
 * one draw more or less shifts what follows. An SQL correction then replaces the drawn premium
 * targets of the agents.
 */
import {
  addDaysIso,
  createDaySampler,
  daysBetween,
  LAST_DAY,
  spreadOverLastYear,
} from '@/backend/samples/kit/days'
import { buildUsGeoPool, US_STATES_GEO } from '@/backend/samples/kit/hubs'
import { jitterCoord, type Prng, pickInTurn, round2, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom } from '@/backend/samples/kit/rows'
import { drawFinanceName } from '@/backend/samples/packs/people'
import { buildDeterministicAgents } from './agents'
import { SCHEMA } from './schema'

const STORM_STATES = ['FL', 'TX', 'LA', 'GA', 'NC', 'CA', 'CO', 'IL', 'NY']
/**
 * SC stands only in this list: its hub keeps its normal weight, yet its holders get the higher
 * exposure odds.
 */
const COASTAL_STATES = ['FL', 'TX', 'LA', 'NC', 'SC', 'GA']

const RISK_SEGMENTS = weighted({ Preferred: 38, Standard: 44, 'High Exposure': 18 })
/**
 * Scales the drawn premium: 4200 becomes 4200 * 1.28 = 5376 for High Exposure.
 */
const PREMIUM_BY_RISK = { Preferred: 0.86, Standard: 1, 'High Exposure': 1.28 }

const makePolicyholders = (rng: Prng) => {
  // Doubles the weight of storm states on copies, so that the shared hub list stays unchanged for
  // the agents.
  const hubs = US_STATES_GEO.map((hub) =>
    STORM_STATES.includes(hub.state) ? { ...hub, weight: hub.weight * 2 } : hub,
  )
  return buildUsGeoPool(480, hubs).map(({ city, state, region, lat, lon }, index) => {
    // A coastal holder ends up as High Exposure with a chance of 0.45 + 0.55 * 0.18, about 55%,
    // against 18% elsewhere. The extra draw happens for coastal states only.
    const segment =
      COASTAL_STATES.includes(state) && rng.chance(0.45) ? 'High Exposure' : rng.pickWeighted(RISK_SEGMENTS)
    return {
      PolicyholderID: index + 1,
      FullName: drawFinanceName(rng),
      City: city,
      State: state,
      Region: region,
      Latitude: jitterCoord(rng, lat, 0.14),
      Longitude: jitterCoord(rng, lon, 0.16),
      RiskSegment: segment,
      premiumScale: PREMIUM_BY_RISK[segment],
    }
  })
}

const POLICY_LINES = weighted({
  Homeowners: 28,
  Auto: 30,
  'Commercial Property': 18,
  'General Liability': 14,
  Umbrella: 10,
})
const POLICY_STATUSES = weighted({ Active: 64, Renewed: 28, Lapsed: 8 })

/**
 * Shared by General Liability and Umbrella. It has no wind and hail, so neither line can reach the
 * catastrophe odds in makeClaims.
 */
const LIABILITY_CAUSES = weighted({
  'Liability Slip & Fall': 54,
  'Auto Collision': 22,
  'Fire & Smoke': 14,
  'Water Damage': 10,
})

/** Premiums are the least, the likeliest and the largest. */
const LINE_TRAITS = {
  'Commercial Property': {
    premium: [8500, 16_500, 34_000],
    deductibles: [2500, 5000, 10_000],
    limits: [1_000_000, 2_500_000, 5_000_000],
    claimScale: 2.25,
    causes: weighted({
      'Wind & Hail Storm': 36,
      'Fire & Smoke': 30,
      'Water Damage': 22,
      'Theft & Vandalism': 12,
    }),
  },
  'General Liability': {
    premium: [5200, 10_400, 22_000],
    deductibles: [1000, 2500, 5000],
    limits: [1_000_000, 2_000_000],
    claimScale: 1.55,
    causes: LIABILITY_CAUSES,
  },
  Homeowners: {
    premium: [2100, 4200, 8900],
    deductibles: [1000, 2000, 2500],
    limits: [350_000, 500_000, 750_000, 1_000_000],
    claimScale: 1.05,
    causes: weighted({
      'Wind & Hail Storm': 46,
      'Water Damage': 26,
      'Fire & Smoke': 16,
      'Theft & Vandalism': 12,
    }),
  },
  Umbrella: {
    premium: [1400, 3100, 6800],
    deductibles: [1000],
    limits: [1_000_000, 2_000_000, 5_000_000],
    claimScale: 0.9,
    causes: LIABILITY_CAUSES,
  },
  Auto: {
    premium: [1600, 2900, 5400],
    deductibles: [500, 1000],
    limits: [100_000, 250_000, 500_000],
    claimScale: 0.72,
    causes: weighted({
      'Auto Collision': 58,
      'Wind & Hail Storm': 20,
      'Theft & Vandalism': 16,
      'Water Damage': 6,
    }),
  },
} as const

const makePolicies = (
  rng: Prng,
  holders: ReturnType<typeof makePolicyholders>,
  agents: ReturnType<typeof buildDeterministicAgents>,
) =>
  makeRows(860, (id) => {
    // Goes round the 480 holders, so each has a policy and the first 380 have a second one.
    const holder = pickInTurn(holders, id - 1)
    const line = rng.pickWeighted(POLICY_LINES)
    const { premium, deductibles, limits } = LINE_TRAITS[line]
    // The agent comes from the holder's region, which therefore needs at least one agent. `holder`
    // stays on the row because makeClaims takes region, state and coordinates from it.
    return {
      PolicyID: id,
      PolicyholderID: holder.PolicyholderID,
      AgentID: rng.pick(agents.filter(({ Region }) => Region === holder.Region)).AgentID,
      PolicyLine: line,
      EffectiveDate: addDaysIso('2023-11-01', rng.int(0, 920)),
      AnnualPremium: round2(rng.triangular(premium[0], premium[1], premium[2]) * holder.premiumScale),
      Deductible: rng.pick<number>(deductibles),
      CoverageLimit: rng.pick<number>(limits),
      PolicyStatus: rng.pickWeighted(POLICY_STATUSES),
      holder,
    }
  })

/**
 * Serves the claims that get no evenly spread date. The peak dates stand for single days of heavy
 * intake, on top of month weights that are highest in September.
 */
const drawFiledDate = createDaySampler({
  weekdayWeights: [0.65, 1.35, 1.15, 1.1, 1.05, 1, 0.7],
  monthlyWeights: [1.15, 1.1, 0.95, 1.05, 1.2, 1.35, 1.3, 1.45, 1.55, 1.2, 0.95, 1.15],
  growthBias: 0.45,
  peakDates: {
    '2025-08-29': 4,
    '2025-09-18': 4.5,
    '2026-01-19': 3.2,
    '2026-05-14': 3.6,
    '2026-08-24': 4.8,
    '2026-09-12': 5,
  },
})

const USUAL_SEVERITIES = weighted({ Minor: 42, Moderate: 36, Major: 17, Catastrophic: 5 })
/**
 * Major or worse makes up 64 of 100 here, against 22 in the usual odds.
 */
const CATASTROPHE_SEVERITIES = weighted({ Catastrophic: 26, Major: 38, Moderate: 24, Minor: 12 })
const CLAIM_STATUSES = weighted({ 'Closed Paid': 72, 'Open Reserve': 15, 'Under Review': 8, Denied: 5 })

/**
 * Amounts are the least, likeliest and highest before the line's claimScale; days are the range of
 * the settlement time.
 */
const SEVERITY_TRAITS = {
  Catastrophic: { amount: [14_000, 26_000, 48_000], days: [32, 95] },
  Major: { amount: [5000, 9500, 16_000], days: [18, 52] },
  Moderate: { amount: [1600, 3200, 5800], days: [4, 24] },
  Minor: { amount: [450, 1100, 2100], days: [4, 24] },
} as const

const makeClaims = (rng: Prng, policies: ReturnType<typeof makePolicies>) => {
  const evenDates = spreadOverLastYear(285)
  return makeRows(1680, (id) => {
    // The first 860 claims take one policy each, so no policy is without a claim. The other 820
    // fall on random policies.
    const { PolicyID, PolicyLine, holder } = policies[id - 1] ?? rng.pick(policies)
    const { causes, claimScale } = LINE_TRAITS[PolicyLine]
    const cause = rng.pickWeighted<string>(causes)
    // Wind and hail count in the South for any line that has this cause, fire only for commercial
    // property.
    const isCatastropheDriver =
      (cause === 'Wind & Hail Storm' && holder.Region === 'South') ||
      (cause === 'Fire & Smoke' && PolicyLine === 'Commercial Property')
    const severity = rng.pickWeighted(isCatastropheDriver ? CATASTROPHE_SEVERITIES : USUAL_SEVERITIES)
    const [least, likeliest, most] = SEVERITY_TRAITS[severity].amount
    // A Moderate claim drawn at 3200 on an Auto policy comes to 3200 * 0.72 = 2304.
    const amount = round2(rng.triangular(least, likeliest, most) * claimScale)
    const status = rng.pickWeighted(CLAIM_STATUSES)
    // Open and reviewed claims carry a partial payout. A denied claim draws a share as well, but
    // its payout is set to 0 below.
    const paidShare = status === 'Closed Paid' ? rng.float(0.76, 0.96, 2) : rng.float(0.35, 0.65, 2)
    return {
      ClaimID: id,
      PolicyID,
      FiledDate: evenDates[id - 1] ?? drawFiledDate(rng),
      CauseOfLoss: cause,
      SeverityBand: severity,
      Region: holder.Region,
      State: holder.State,
      IncidentLat: jitterCoord(rng, holder.Latitude, 0.09),
      IncidentLon: jitterCoord(rng, holder.Longitude, 0.11),
      ClaimAmount: amount,
      PayoutAmount: status === 'Denied' ? 0 : round2(amount * paidShare),
      ClaimStatus: status,
    }
  })
}

const ADJUSTMENT_TYPES = [
  'Initial Estimate',
  'Field Inspection',
  'Catastrophe Supplement',
  'Final Settlement',
]

const makeAdjustments = (rng: Prng, claims: ReturnType<typeof makeClaims>) => {
  const adjusters = makeRows(16, () => drawFinanceName(rng))
  return makeRows(620, (id) => {
    // Takes every third claim, starting with the third. The 1680 claims are used up after 560
    // adjustments, so the last 60 go to claims that already have one.
    const { ClaimID, FiledDate, SeverityBand } = pickInTurn(claims, 3 * id - 1)
    const isCatastrophic = SeverityBand === 'Catastrophic'
    const [least, most] = SEVERITY_TRAITS[SeverityBand].days
    const days = rng.int(least, most)
    // The date stops at LAST_DAY while SettlementDays keeps the full draw: 40 days for a claim
    // filed 10 days before the end give a date on LAST_DAY and a value of 40. Catastrophic claims
    // only ever raise the reserve; others may lower it.
    return {
      AdjustmentID: id,
      ClaimID,
      AdjustedDate: addDaysIso(FiledDate, Math.min(days, daysBetween(FiledDate, LAST_DAY))),
      SettlementDays: days,
      ReserveDelta: isCatastrophic ? rng.float(1200, 12_500, 2) : rng.float(-1500, 4200, 2),
      AdjustmentType:
        isCatastrophic && rng.chance(0.45) ? 'Catastrophe Supplement' : rng.pick(ADJUSTMENT_TYPES),
      AdjusterName: rng.pick(adjusters),
    }
  })
}

/**
 * The correction reads Policies, so it can only work once the policy rows are in place.
 */
export const seedShieldPointDatabase = seedFrom(
  {
    seed: 'insurance-claims:v1',
    schema: SCHEMA,
    // An agent is to keep the premiums that he has.
    corrections: `UPDATE Agents SET TargetPremiumK =
    (SELECT ROUND(SUM(AnnualPremium) / 1000, 1) FROM Policies WHERE AgentID = Agents.AgentID)`,
  },
  (rng) => {
    // Takes no `rng`, since the agents run on their own seed.
    const agents = buildDeterministicAgents()
    const holders = makePolicyholders(rng)
    const policies = makePolicies(rng, holders, agents)
    const claims = makeClaims(rng, policies)
    // The adjustments are drawn here, after all claims, and so use the tail of the stream.
    return {
      Agents: agents,
      Policyholders: holders,
      Policies: policies,
      Claims: claims,
      ClaimAdjustments: makeAdjustments(rng, claims),
    }
  },
)
