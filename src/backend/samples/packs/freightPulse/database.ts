/*
 * Generates the freight pack's database from a seed: fixed warehouses, carriers and routes, then
 * random shipments, then the delay events that refer to them. All random choices come from the one
 * generator passed along, so adding, removing or reordering a draw changes the rows that follow.
 */
import { addDaysIso, createDaySampler } from '@/backend/samples/kit/days'
import { byWeight, type Prng, pickInTurn, round2, weighBy, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom, tableOf } from '@/backend/samples/kit/rows'
import { LOG_CARRIERS, ROUTES, WAREHOUSES } from './network'
import { SCHEMA } from './schema'

const SHARE_BY_TIER = { Strategic: 1.5, Preferred: 1.15, Spot: 0.8 }
/**
 * A Strategic carrier weighs 1.5 against 0.8 for Spot, so it is drawn nearly twice as often.
 */
const CARRIERS = weighBy(LOG_CARRIERS, ({ ContractTier }) => SHARE_BY_TIER[ContractTier])

const PRIORITIES = weighted({ Standard: 62, Expedited: 26, 'Cold Chain': 12 })
const SURCHARGES = { Standard: 1, Expedited: 1.24, 'Cold Chain': 1.32 }

const HEAVY_LOAD = [1800, 14_500, 42_000] as const

/** Pounds are the least, the likeliest and the most; days are added to the lane's target. */
const MODE_TRAITS = {
  'FTL Truck': { pounds: HEAVY_LOAD, days: 0 },
  'LTL Truck': { pounds: HEAVY_LOAD, days: 0 },
  'Rail Intermodal': { pounds: HEAVY_LOAD, days: 1 },
  'Air Freight': { pounds: [180, 950, 4200], days: -1 },
  'Expedited Parcel': { pounds: [45, 280, 1200], days: 0 },
} as const

const drawDispatchDate = createDaySampler({
  weekdayWeights: [0.22, 1.18, 1.24, 1.26, 1.3, 1.36, 0.38],
  monthlyWeights: [0.88, 0.9, 0.98, 1, 1.04, 1.06, 1.02, 1.05, 1.1, 1.24, 1.34, 1.22],
  growthBias: 0.34,
  peakDates: {
    '2025-11-21': 2.5,
    '2025-12-08': 2.4,
    '2026-06-26': 2.1,
    '2026-10-30': 2.4,
    '2026-11-20': 2.8,
  },
})

/**
 * Kept as two-digit strings because they are compared with the month cut out of an ISO date.
 */
const WINTER = ['12', '01', '02']

const makeShipments = (rng: Prng) =>
  makeRows(2850, (id) => {
    // The index depends only on the id and uses up no random draw: id 6 gives 96 and id 7 gives
    // 91.
    const route = pickInTurn(ROUTES, 13 * id + 3 * (id % 7))
    const { CarrierID, Mode, BaseRatePerMile, delayRisk } = rng.pickWeighted(CARRIERS)
    const { pounds, days } = MODE_TRAITS[Mode]
    const dispatched = drawDispatchDate(rng)
    const priority = rng.pickWeighted(PRIORITIES)
    const risk = delayRisk * route.regionRisk
    // With a combined risk of 1.2 the chance of delay is about 17%, and about 23% in winter.
    const isDelayed = rng.chance(0.14 * risk * (WINTER.includes(dispatched.slice(5, 7)) ? 1.35 : 1))
    // Air freight takes a day off the target, so a one-day lane would reach 0 without the floor of
    // 1.
    const transitDays = Math.max(1, route.TargetTransitDays + days + (isDelayed ? rng.int(1, 4) : 0))
    const weight = Math.round(rng.triangular(pounds[0], pounds[1], pounds[2]))
    // The weight factor is 1.72 at 24,000 pounds and stops growing at 38,400, where it reaches
    // 2.32.
    const rate = BaseRatePerMile * SURCHARGES[priority] * (0.72 + Math.min(1.6, weight / 24_000))
    // OnTimePct is 0 or 100 so that a plain average reads as a percentage: three of four on time
    // gives 75. The risk is carried along for makeEvents.
    return {
      ShipmentID: id,
      WarehouseID: route.OriginWarehouseID,
      CarrierID,
      RouteID: route.RouteID,
      DispatchDate: dispatched,
      DeliveryDate: addDaysIso(dispatched, transitDays),
      PriorityTier: priority,
      WeightLbs: weight,
      FreightCost: round2(Math.max(185, route.DistanceMiles * rate * rng.float(0.84, 1.18, 3))),
      TransitDays: transitDays,
      OnTimeFlag: isDelayed ? 0 : 1,
      OnTimePct: isDelayed ? 0 : 100,
      risk,
    }
  })

/**
 * The weights add up to 100, so each one reads as a percentage.
 */
const LOG_DELAY_REASONS = byWeight(
  tableOf(
    ['DelayReason', 'EventType', 'usualHours', 'usualPenalty', 'weight'],
    [
      ['Weather Disruption', 'Weather Reroute', 18, 480, 32],
      ['Carrier Capacity', 'Dispatch Delay', 14, 390, 25],
      ['Hub Congestion', 'Terminal Hold', 22, 540, 20],
      ['Dock Scheduling', 'Dock Reschedule', 9, 240, 12],
      ['Mechanical Fault', 'Equipment Hold', 16, 450, 7],
      ['Address Exception', 'Customs/Docs Hold', 11, 290, 4],
    ],
  ),
)

/** Every late shipment has one at least; some that arrived in time had trouble too. */
const makeEvents = (rng: Prng, shipments: ReturnType<typeof makeShipments>) => {
  const delayed = shipments.filter(({ OnTimeFlag }) => !OnTimeFlag)
  return makeRows(1450, (id) => {
    // The first ids walk through the delayed list in order, which covers it while it holds no more
    // than 1,450 shipments. Later ids draw at random, and the 28% taken from the full list can hit
    // delayed ones as well.
    const { ShipmentID, DispatchDate, risk } =
      delayed[id - 1] ?? rng.pick(rng.chance(0.72) ? delayed : shipments)
    const { DelayReason, EventType, usualHours, usualPenalty } = rng.pickWeighted(LOG_DELAY_REASONS)
    // The middle value must stay between 2 and 54; at 22 usual hours that holds up to a risk of
    // about 2.88.
    const hours = round2(rng.triangular(2, usualHours * risk * 0.85, 54))
    // The penalty grows with the hours: 27 hours of weather against the usual 18 makes 480 into
    // 720, before the random spread.
    return {
      EventID: id,
      ShipmentID,
      EventDate: addDaysIso(DispatchDate, rng.int(1, 3)),
      EventType,
      DelayReason,
      DelayHours: hours,
      PenaltyCost: round2(usualPenalty * (hours / usualHours) * rng.float(0.8, 1.28, 3)),
    }
  })
}

export const seedFreightPulseDb = seedFrom(
  { seed: 'tessarel:logistics-supply-chain:v1', schema: SCHEMA },
  (rng) => {
    // Built before the events, which copy their ids and dates from this same array.
    const shipments = makeShipments(rng)
    return {
      Warehouses: WAREHOUSES,
      Carriers: LOG_CARRIERS,
      Routes: ROUTES,
      Shipments: shipments,
      DeliveryEvents: makeEvents(rng, shipments),
    }
  },
)
