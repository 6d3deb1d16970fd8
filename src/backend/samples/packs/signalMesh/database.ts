/*
 * Generates the rows of the telecom sample from a fixed seed. Towers are made first; subscribers,
 * monthly readings and incidents then refer to them by id, and each tower's `risk` steers how many
 * incidents it gets. One random generator passes through all the steps in turn, so adding,
 * removing or moving a draw changes the values drawn after it.
 */
import { addDaysIso, createDaySampler, PACK_DAILY_DATES } from '@/backend/samples/kit/days'
import { US_STATES_GEO } from '@/backend/samples/kit/hubs'
import {
  byWeight,
  jitterCoord,
  type Prng,
  pickInTurn,
  round2,
  weighBy,
  weighted,
} from '@/backend/samples/kit/prng'
import { makeRows, seedFrom, tableOf } from '@/backend/samples/kit/rows'
import { drawDigitalName } from '@/backend/samples/packs/people'
import { wordsOf } from '@/shared/wordsOf'
import { SCHEMA } from './schema'

const TOWER_TYPES = tableOf(
  ['type', 'gbps'],
  [
    ['5G Macro Tower', 40],
    ['Fiber PoP', 100],
    ['Edge Data Center', 200],
    ['Core Router', 400],
  ],
)

const sectorTags = wordsOf('North Central Metro South East West')
/**
 * A region not listed here takes 0.88 in `makeTowers`.
 */
const RISK_BY_REGION: Record<string, number> = { South: 1.42, Northeast: 1.24, Midwest: 1.05 }

/**
 * The texts in insights.ts quote this number, so change them together.
 */
const TOWER_COUNT = 48

/** A hub's second tower stands a little apart from its first. */
const makeTowers = (rng: Prng) =>
  makeRows(TOWER_COUNT, (id) => {
    // Ids count from 1 and list positions from 0. Once the hubs run out, the picks start again
    // from the first.
    const { city, state, region, lat, lon, weight } = pickInTurn(US_STATES_GEO, id - 1)
    const { type, gbps } = pickInTurn(TOWER_TYPES, id - 1)
    // Towers of the first round keep the exact hub position and draw no random numbers for it.
    // Later ones are shifted so that two towers do not share a point.
    const isSecond = id > US_STATES_GEO.length
    return {
      TowerID: id,
      TowerCode: `SM-${state}-${100 + id}`,
      TowerName: `${city} ${pickInTurn(sectorTags, id)} ${wordsOf(type)[0]}`,
      TowerType: type,
      City: city,
      State: state,
      Region: region,
      Latitude: isSecond ? jitterCoord(rng, lat, 0.14) : lat,
      Longitude: isSecond ? jitterCoord(rng, lon, 0.16) : lon,
      CapacityGbps: gbps,
      InstallYear: rng.int(2019, 2025),
      risk: weight * (RISK_BY_REGION[region] ?? 0.88),
    }
  })

/**
 * Inferred from the rows so that it includes `risk`, which `makeIncidents` needs as a weight.
 */
type Tower = ReturnType<typeof makeTowers>[number]

/**
 * The weights add up to 100, so half of the draws fall on the two Enterprise plans. Subscribers
 * and incidents draw from this list separately, so an incident's plan need not be one held by a
 * subscriber of its tower. The items also serve as the rows of ServicePlans.
 */
const PLANS = byWeight(
  tableOf(
    ['PlanID', 'PlanName', 'PlanTier', 'MonthlyRate', 'SlaUptimePct', 'weight'],
    [
      [1, 'Enterprise SD-WAN', 'Enterprise', 1850, 99.99, 28],
      [2, 'Dedicated Fiber 10G', 'Enterprise', 2400, 99.99, 22],
      [3, 'Dedicated Fiber 1G', 'Business', 690, 99.95, 20],
      [4, '5G Business Pro', 'Business', 240, 99.9, 14],
      [5, 'IoT Fleet Connect', 'Business', 420, 99.9, 8],
      [6, '5G Consumer Unlimited', 'Consumer', 85, 99.5, 8],
    ],
  ),
)

const ORG_PREFIXES =
  wordsOf(`Apex Beacon Crest Delta Everest Frontier Granite Horizon Keystone Meridian Northstar
  Pinnacle Redwood Summit Vanguard`)
/**
 * Seven types against fifteen prefixes share no common factor, and neither do seven and the step
 * of 3, so a pairing returns only after 105 ids. Id 1 gives "Apex Retail #1"; the id keeps later
 * repeats distinct.
 */
const ORG_TYPES = wordsOf('Logistics Health Bank Retail Systems Cloud Energy')
/**
 * About 458 of the 520 subscribers are expected to be Active, against a scorecard target of 430.
 */
const STATUSES = weighted({ Active: 88, 'At Risk': 9, Suspended: 3 })

const SUB_COUNT = 520

/**
 * Subscribers are dealt to the towers in turn: 520 over 48 towers gives the first 40 towers eleven
 * each and the last 8 ten each.
 */
const makeSubscribers = (rng: Prng, towers: Tower[]) =>
  makeRows(SUB_COUNT, (id) => {
    // The place is copied from the tower, so a subscriber's region always agrees with that of its
    // tower.
    const { TowerID, City, State, Region } = pickInTurn(towers, id - 1)
    const { PlanID, PlanTier } = rng.pickWeighted(PLANS)
    return {
      SubscriberID: id,
      TowerID,
      PlanID,
      AccountName:
        PlanTier === 'Consumer'
          ? drawDigitalName(rng)
          : `${pickInTurn(ORG_PREFIXES, id - 1)} ${pickInTurn(ORG_TYPES, 3 * id)} #${id}`,
      City,
      State,
      Region,
      Status: rng.pickWeighted(STATUSES),
      ActivationDate: addDaysIso('2022-03-01', rng.int(0, 1250)),
    }
  })

/** Month by month, latency falls and traffic grows. */
const makeTelemetry = (rng: Prng, towers: Tower[]) =>
  PACK_DAILY_DATES.filter((day) => day.endsWith('-15')).flatMap((day, month) =>
    towers.map(({ TowerID }) => ({
      MetricID: month * towers.length + TowerID,
      TowerID,
      MetricDate: day,
      AvgLatencyMs: round2(rng.float(15, 34, 1) * (1 - 0.006 * month)),
      PacketLossPct: rng.float(0.02, 0.42, 2),
      UptimePct: rng.float(99.6, 99.96, 2),
      DataTrafficTB: round2(rng.float(14, 92, 1) * (1 + 0.014 * month)),
    })),
  )

/**
 * `criticalChance` goes to `drawSeverity`, the minutes bound the length of the outage, and
 * `addedLatency` is scaled by severity before it is added to the base of 18.
 */
const CAUSES = byWeight(
  tableOf(
    ['cause', 'leastMinutes', 'mostMinutes', 'criticalChance', 'addedLatency', 'weight'],
    [
      ['Fiber Cut', 95, 360, 0.48, 42, 28],
      ['Power Outage', 65, 260, 0.36, 31, 22],
      ['Hardware Fault', 45, 185, 0.24, 24, 18],
      ['Peak Congestion', 20, 95, 0.08, 36, 14],
      ['Firmware Bug', 25, 110, 0.14, 18, 11],
      ['Config Drift', 15, 75, 0.06, 14, 7],
    ],
  ),
)

/**
 * Built once and then called for each incident, so dates come from the same random stream as the
 * other values.
 */
const drawIncidentDate = createDaySampler({
  weekdayWeights: [0.82, 1.05, 1.48, 1.12, 1.08, 0.96, 0.85],
  monthlyWeights: [1.34, 1.24, 1.02, 0.95, 0.92, 1.08, 1.22, 1.38, 1.26, 0.96, 0.94, 1.28],
  growthBias: -0.14,
  peakDates: {
    '2024-01-16': 2.8,
    '2024-08-22': 2.9,
    '2025-01-21': 2.7,
    '2025-09-14': 3.1,
    '2026-02-03': 2.6,
    '2026-08-18': 2.9,
  },
})

/**
 * One random number settles the severity. The critical share is taken off first, then High and
 * Medium get 0.3 each and Low gets the rest. Config Drift at 0.06 leaves 0.34 for Low, while Fiber
 * Cut at 0.48 leaves only 0.22 after High, so it is never Low.
 */
const drawSeverity = (rng: Prng, criticalChance: number) => {
  const beyondCritical = rng.next() - criticalChance
  if (beyondCritical < 0) return 'P1 Critical'
  return beyondCritical < 0.3 ? 'P2 High' : beyondCritical < 0.6 ? 'P3 Medium' : 'P4 Low'
}

/**
 * One factor scales downtime, added latency and affected subscribers, so a worse severity tends to
 * raise all three together.
 */
const HARM_BY_SEVERITY = { 'P1 Critical': 1.55, 'P2 High': 1.15, 'P3 Medium': 0.82, 'P4 Low': 0.55 }
const DOWNTIME_BY_REGION: Record<string, number> = { South: 1.24, Northeast: 1.12 }
/**
 * Keyed by the year of the incident; other years take 1.02, so latency falls from one year to the
 * next.
 */
const LATENCY_BY_YEAR: Record<string, number> = { 2025: 0.93, 2026: 0.86 }
const CREDIT_BY_TIER = { Enterprise: 2.4, Business: 1.35, Consumer: 0.45 }

const INCIDENT_COUNT = 1820

const makeIncidents = (rng: Prng, towers: Tower[]) => {
  // Towers are drawn by risk, not in turn, so a tower may end up with no incidents;
  // `tower-hotspots` keeps such towers through its left join.
  const failingTowers = weighBy(towers, ({ risk }) => risk)
  return makeRows(INCIDENT_COUNT, (id) => {
    const { TowerID, Region } = rng.pickWeighted(failingTowers)
    const { PlanID, PlanTier, MonthlyRate } = rng.pickWeighted(PLANS)
    const { cause, leastMinutes, mostMinutes, criticalChance, addedLatency } = rng.pickWeighted(CAUSES)
    const day = drawIncidentDate(rng)
    const severity = drawSeverity(rng, criticalChance)
    const harm = HARM_BY_SEVERITY[severity]
    // The peak lies a little below the middle of the range: for Fiber Cut, 0.45 * (95 + 360) =
    // 204.75 against a midpoint of 227.5.
    const minutes = rng.triangular(leastMinutes, 0.45 * (leastMinutes + mostMinutes), mostMinutes)
    // A P1 outage of 200 minutes in the South becomes 200 * 1.55 * 1.24, rounded to 384. The floor
    // matters for mild ones: 15 minutes at P4 in the West gives 8, which is raised to 10.
    const downtime = Math.max(10, Math.round(minutes * harm * (DOWNTIME_BY_REGION[Region] ?? 0.96)))
    const latency = 18 + addedLatency * harm + rng.float(-5, 9, 1)
    // A long outage is a breach whatever its severity, and only breaches earn a credit. For 200
    // minutes on the 1,850 Enterprise plan it is (277.5 + 840) * 2.4 = 2,682.
    const isBreach = severity === 'P1 Critical' || downtime >= 120
    return {
      IncidentID: id,
      TowerID,
      PlanID,
      IncidentDate: day,
      CauseCategory: cause,
      Severity: severity,
      DowntimeMinutes: downtime,
      MttrMinutes: Math.max(12, Math.round(downtime * rng.float(0.88, 1.18, 2))),
      AvgLatencyMs: round2(latency * (LATENCY_BY_YEAR[day.slice(0, 4)] ?? 1.02)),
      ImpactedSubscribers: Math.round(rng.int(18, 420) * harm),
      SlaBreached: Number(isBreach),
      SlaCreditCost: isBreach ? round2((MonthlyRate * 0.15 + downtime * 4.2) * CREDIT_BY_TIER[PlanTier]) : 0,
    }
  })
}

export const seedSignalMeshDatabase = seedFrom(
  { seed: 'signalmesh-telecom-seed-v1', schema: SCHEMA },
  (rng) => {
    // Made once and shared, so that the ids in the other tables exist in CellTowers. Reading ids
    // are built from the month index and the tower: index 2 and tower 5 give 2 * 48 + 5 = 101.
    const towers = makeTowers(rng)
    return {
      CellTowers: towers,
      ServicePlans: PLANS.items,
      Subscribers: makeSubscribers(rng, towers),
      UsageMetrics: makeTelemetry(rng, towers),
      NetworkIncidents: makeIncidents(rng, towers),
    }
  },
)
