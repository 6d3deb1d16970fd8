/*
 * Generates the rows of the GridNova database from one seeded random source. Plants come first,
 * substations are hung on plants, and generation and outage rows then refer to those. All draws
 * share the same rng, so adding, removing or moving one changes the values drawn after it. Lookup
 * tables near each generator hold the weights and multipliers that shape its numbers.
 */
import { createDaySampler, isoQuarter } from '@/backend/samples/kit/days'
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
import { clamp } from '@/shared/clamp'
import { wordsOf } from '@/shared/wordsOf'
import { SCHEMA } from './schema'

/**
 * states is the list zoneOfState searches, and weight steers how many generation rows a zone's
 * plants get. Neither has a column in GridZones. Each state code stands in one zone only, so the
 * order of rows doesn't affect a match.
 */
const GRID_ZONES = tableOf(
  ['GridZoneID', 'GridZoneName', 'Region', 'PeakCapacityMW', 'RenewableTargetPct', 'states', 'weight'],
  [
    [1, 'WECC West', 'West', 16200, 68, 'WA CA OR CO AZ UT NV ID', 20],
    [2, 'ERCOT Texas', 'South', 14800, 58, 'TX', 22],
    [3, 'PJM East', 'Northeast', 13900, 48, 'PA NJ MD VA OH', 16],
    [4, 'MISO Midwest', 'Midwest', 11400, 52, 'IL MI MN IN WI', 14],
    [5, 'SERC South', 'South', 10200, 42, 'GA NC TN SC LA', 10],
    [6, 'NPCC Northeast', 'Northeast', 8600, 62, 'NY MA CT', 8],
    [7, 'SPP Plains', 'Midwest', 7400, 64, 'MO', 5],
    [8, 'FRCC Florida', 'South', 6900, 45, 'FL', 5],
  ],
)

/**
 * A state in no list falls back to the first zone: OH gives PJM East, while KS gives WECC West.
 */
const zoneOfState = (state: string) =>
  GRID_ZONES.find(({ states }) => states.includes(state)) ?? pickInTurn(GRID_ZONES, 0)

/**
 * IsRenewable is 1 or 0 because makeGeneration multiplies by it. capacityFactor is a fraction, and
 * summerBoost scales it from June to August only.
 */
const ENERGY_SOURCES = tableOf(
  ['name', 'IsRenewable', 'minMW', 'maxMW', 'capacityFactor', 'summerBoost', 'weight', 'prefixes'],
  [
    ['Solar', 1, 80, 420, 0.29, 1.48, 28, 'Suncrest Helios Mesa Solstice Radiant Canyon'],
    ['Wind', 1, 110, 480, 0.39, 0.94, 24, 'Prairie Gale Ridge Zephyr Highland Breeze'],
    ['Natural Gas', 0, 260, 760, 0.62, 1.24, 22, 'Basin Turbine Combined Delta Keystone Harbor'],
    ['Hydro', 1, 140, 540, 0.51, 1.08, 14, 'Cascade Riverbend Columbia Spillway Falls Granite'],
    ['Nuclear', 0, 520, 980, 0.89, 1.02, 12, 'Calvert Palo Seabrook Braidwood Point Oconee'],
  ],
)

const SOURCES_BY_SHARE = byWeight(ENERGY_SOURCES)
/**
 * Drawn once per plant, independently of the DispatchStatus of its generation rows.
 */
const PLANT_STATUSES = weighted({ Online: 68, 'Peak Dispatch': 18, Curtailed: 9, Maintenance: 5 })

/**
 * Each row also carries its whole zone and source, so later generators can read weights and
 * factors without a lookup.
 */
const makePlants = (rng: Prng) =>
  makeRows(52, (id) => {
    const { city, state, region, lat, lon } = pickInTurn(US_STATES_GEO, id - 1)
    const zone = zoneOfState(state)
    // Plants 1 to 5 take the five sources in order, so none is missing; from plant 6 on the index
    // finds nothing and a weighted draw decides.
    const source = ENERGY_SOURCES[id - 1] ?? rng.pickWeighted(SOURCES_BY_SHARE)
    const isYoung = source.name === 'Solar' || source.name === 'Wind'
    // Fields are evaluated from top to bottom, so their order here is also the order of the random
    // draws.
    return {
      PlantID: id,
      GridZoneID: zone.GridZoneID,
      PlantName: `${pickInTurn(wordsOf(source.prefixes), id)} ${city} ${source.name} #${id}`,
      EnergySource: source.name,
      IsRenewable: source.IsRenewable,
      City: city,
      State: state,
      Region: region,
      Latitude: jitterCoord(rng, lat, 0.28),
      Longitude: jitterCoord(rng, lon, 0.32),
      NameplateMW: rng.float(source.minMW, source.maxMW, 1),
      CommissionYear: isYoung ? rng.int(2016, 2025) : rng.int(1994, 2022),
      PlantStatus: rng.pickWeighted(PLANT_STATUSES),
      zone,
      source,
    }
  })

type Plant = ReturnType<typeof makePlants>[number]

/**
 * Taking plants in turn spreads 120 substations over 52 plants: two each, and a third for the
 * first 16. The zone is copied from the plant, so both keys agree.
 */
const makeSubstations = (rng: Prng, plants: Plant[]) =>
  makeRows(120, (id) => {
    const { PlantID, GridZoneID, zone } = pickInTurn(plants, id - 1)
    // The trim removes the space left by three-letter zones, as in "PJM ". The number, 101 to 220,
    // makes the code unique.
    return {
      SubstationID: id,
      GridZoneID,
      PlantID,
      SubstationCode: `SUB-${zone.GridZoneName.slice(0, 4).trim()}-${100 + id}`,
      VoltageKV: rng.pick([69, 138, 230, 345, 500]),
      TransformerCount: rng.int(2, 8),
      LoadUtilizationPct: rng.float(52, 94, 1),
    }
  })

/**
 * Weights decide how many rows fall on a day, not how large they are; seasonOf handles size.
 * Outages use the same sampler, so they gather on the same peaks.
 */
const drawDate = createDaySampler({
  weekdayWeights: [0.88, 1.04, 1.08, 1.1, 1.1, 1.06, 0.9],
  monthlyWeights: [1.22, 1.12, 0.94, 0.88, 0.98, 1.28, 1.48, 1.44, 1.15, 0.92, 0.96, 1.18],
  growthBias: 0.34,
  peakDates: {
    '2025-07-22': 2.2,
    '2025-08-14': 2.3,
    '2026-01-18': 2.1,
    '2026-07-28': 2.5,
    '2026-08-11': 2.4,
  },
})

const seasonOf = (day: string, summerBoost: number) => {
  const month = Number(day.slice(5, 7))
  if (month >= 6 && month <= 8) return { boost: summerBoost, price: 64 }
  // Winter wraps around the year end, so December needs its own test beside January and February.
  return month === 12 || month <= 2 ? { boost: 1.06, price: 56 } : { boost: 0.95, price: 44 }
}

/**
 * load scales the capacity factor and premium the price; only Peak Dispatch raises the price.
 */
const DISPATCHES = byWeight(
  tableOf(
    ['name', 'weight', 'load', 'premium'],
    [
      ['Optimal', 58, 1, 1],
      ['Peak Dispatch', 24, 1.18, 1.35],
      ['Curtailed', 12, 0.62, 1],
      ['Maintenance', 6, 0.32, 1],
    ],
  ),
)

const makeGeneration = (rng: Prng, plants: Plant[]) => {
  // The first 12 plants count 1.8 times: one in Texas weighs 22 * 1.8 = 39.6, a later one 22.
  const plantsByOutput = weighBy(plants, ({ zone }, index) => zone.weight * (index < 12 ? 1.8 : 1))
  return makeRows(3050, (id) => {
    // The first 52 rows cover each plant once, so inner joins on generation lose no plant. The
    // rest are weighted draws.
    const { PlantID, NameplateMW, source } = plants[id - 1] ?? rng.pickWeighted(plantsByOutput)
    const day = drawDate(rng)
    const season = seasonOf(day, source.summerBoost)
    const dispatch = rng.pickWeighted(DISPATCHES)
    // Renewables gain 14 points per year after 2024, so 2026 gives 1.28; other sources stay at 1.
    const growth = 1 + source.IsRenewable * (Number(day.slice(0, 4)) - 2024) * 0.14
    // The limits matter at both ends: nuclear at summer peak reaches 89 * 1.02 * 1.18 = 107 before
    // jitter and is cut to 97, while solar under winter maintenance gives 9.8 and is raised to 11.
    const capacityPct = round2(
      clamp(source.capacityFactor * 100 * season.boost * dispatch.load * rng.float(0.84, 1.16), 11, 97),
    )
    // Growth is applied after the clamp and isn't in CapacityFactorPct: 100 MW at 50% gives 1,200
    // MWh a day, but 1,536 for a renewable in 2026.
    const output = round2(NameplateMW * 24 * (capacityPct / 100) * growth)
    const price = round2(season.price * dispatch.premium * rng.float(0.82, 1.24))
    return {
      GenID: id,
      PlantID,
      GenDate: day,
      Quarter: isoQuarter(day),
      Month: day.slice(0, 7),
      OutputMWh: output,
      CapacityFactorPct: capacityPct,
      WholesalePricePerMWh: price,
      GenerationRevenue: round2(output * price),
      DispatchStatus: dispatch.name,
    }
  })
}

/**
 * reach multiplies the customers and length the minutes; only storms last longer than the base
 * draw.
 */
const OUTAGE_CAUSES = byWeight(
  tableOf(
    ['name', 'weight', 'reach', 'length'],
    [
      ['Severe Storm', 36, 2.1, 1.5],
      ['Equipment Failure', 25, 1.25, 1],
      ['Grid Overload', 18, 1.55, 1],
      ['Vegetation Contact', 13, 0.75, 1],
      ['Scheduled Maintenance', 8, 0.75, 1],
    ],
  ),
)

const makeOutages = (rng: Prng, substations: ReturnType<typeof makeSubstations>) =>
  makeRows(830, (id) => {
    // All three ids come from one substation, so an outage can't name a plant or zone that doesn't
    // match it.
    const { SubstationID, GridZoneID, PlantID } = rng.pick(substations)
    const cause = rng.pickWeighted(OUTAGE_CAUSES)
    const customers = Math.round(rng.triangular(120, 680, 4800) * cause.reach)
    const minutes = Math.round(rng.triangular(35, 125, 420) * cause.length)
    return {
      OutageID: id,
      GridZoneID,
      SubstationID,
      PlantID,
      OutageDate: drawDate(rng),
      OutageCause: cause.name,
      CustomersAffected: customers,
      DurationMinutes: minutes,
      CustomerOutageMinutes: customers * minutes,
    }
  })

/**
 * Plants must be made before substations, and both before the rows that pick from them. The
 * returned keys are the table names in SCHEMA.
 */
export const seedGridNovaDatabase = seedFrom({ seed: 'gridnova-energy-v1', schema: SCHEMA }, (rng) => {
  const plants = makePlants(rng)
  const substations = makeSubstations(rng, plants)
  return {
    GridZones: GRID_ZONES,
    PowerPlants: plants,
    Substations: substations,
    DailyGeneration: makeGeneration(rng, plants),
    OutageEvents: makeOutages(rng, substations),
  }
})
