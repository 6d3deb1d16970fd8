/*
 * Draws the units, tenants, leases and maintenance requests for a fixed list of properties from
 * one seeded random source. Units and tenants come first because leases refer to both and requests
 * refer to units. A property's figures carry through: its market rent sets the rent of its units
 * and leases, and its maintenance risk sets how many requests it gets and what they cost. The
 * order of draws is part of the result, so moving one changes the data after it.
 */
import { addDaysIso, createDaySampler, LAST_DAY } from '@/backend/samples/kit/days'
import { namesOf } from '@/backend/samples/kit/names'
import { byWeight, type Prng, pickInTurn, round2, weighBy, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom, tableOf } from '@/backend/samples/kit/rows'
import { wordsOf } from '@/shared/wordsOf'
import { CRESTLINE_PROPERTIES } from './properties'
import { SCHEMA } from './schema'

const RENT_BY_CLASS = { 'Premium Corner': 1.18, Renovated: 1.07, Standard: 0.96 }

/**
 * Numbers start again at 1 in each property, so UnitID is assigned after the lists are joined,
 * which makes it unique across properties. UnitNumber may repeat between them. It counts six units
 * to a floor: number 8 is on floor 2 in second place and becomes 202.
 */
const makeUnits = (rng: Prng) =>
  CRESTLINE_PROPERTIES.flatMap(({ PropertyID, TotalUnits, AvgMarketRent, minSqFt, maxSqFt }) =>
    makeRows(TotalUnits, (number) => {
      // The test for 4 comes first, so number 12, which 3 also divides, is a Premium Corner. Of
      // twelve units in a row, three are Premium Corner, three Renovated and six Standard.
      const unitClass = number % 4 === 0 ? 'Premium Corner' : number % 3 === 0 ? 'Renovated' : 'Standard'
      return {
        PropertyID,
        UnitNumber: `${Math.ceil(number / 6)}0${((number - 1) % 6) + 1}`,
        UnitClass: unitClass,
        SqFt: rng.int(minSqFt, maxSqFt),
        MarketRent: round2(AvgMarketRent * RENT_BY_CLASS[unitClass] * rng.float(0.92, 1.08, 3)),
        OccupancyStatus: rng.chance(0.91) ? 'Occupied' : rng.chance(0.7) ? 'Vacant' : 'Renovation',
      }
    }),
  ).map((unit, index) => ({ UnitID: index + 1, ...unit }))

type Unit = ReturnType<typeof makeUnits>[number]

const TENANT_FIRST = wordsOf(
  'Alma Bennett Clara Dominic Esther Felix Gemma Hugo Iris Jonah Kira Lionel Maya Nolan Opal Preston Rosa Silas Thea Wesley',
)
const TENANT_LAST = wordsOf(
  'Acosta Barlow Chandra Dunleavy Eriksen Fontaine Greer Hollis Iwata Jessup Kimani Lozano Merritt Nakamura Ostrow Pruitt',
)
const COMMERCIAL_TENANTS =
  namesOf(`Brightwell Dental, Copper Kettle Cafe, Fieldstone Law Group, Juniper Fitness, Lumen Analytics,
  Marlow Print Works, Northgate Medical, Orchard Market, Pinewood Outfitters, Quarry Street Supply,
  Tidewater Logistics, Willow Design Studio`)
const CREDIT_BANDS = weighted({ 'Tier A': 58, 'Tier B': 32, 'Tier C': 10 })

const makeTenants = (rng: Prng) =>
  makeRows(760, (id) => {
    // Every third tenant is a business. Residential names step through 20 first names by 3 and 16
    // last names by 5; neither step shares a factor with its list's length, so whole lists are
    // used and a pair returns after 80 ids.
    const isCommercial = id % 3 === 0
    const name = isCommercial
      ? `${pickInTurn(COMMERCIAL_TENANTS, id)} #${id}`
      : `${pickInTurn(TENANT_FIRST, 3 * id)} ${pickInTurn(TENANT_LAST, 5 * id)}`
    // A multiple of 9 is also a multiple of 3, so it has to be tested first, and anchors are
    // always businesses. In the email each run of other characters becomes one dot, and the id
    // added behind the name keeps addresses of tenants with equal names distinct.
    return {
      TenantID: id,
      TenantName: name,
      TenantType: id % 9 === 0 ? 'Enterprise Anchor' : isCommercial ? 'SMB Commercial' : 'Residential',
      CreditBand: rng.pickWeighted(CREDIT_BANDS),
      Email: `${name.toLowerCase().replace(/[^a-z0-9]+/g, '.')}.${id}@tenants.example`,
      MoveInYear: rng.int(2022, 2026),
    }
  })

const drawLeaseStart = createDaySampler({
  weekdayWeights: [0.45, 1.15, 1.1, 1.12, 1.15, 1.25, 0.78],
  monthlyWeights: [0.85, 0.88, 0.98, 1.08, 1.24, 1.32, 1.3, 1.26, 1.05, 0.96, 0.9, 0.84],
  growthBias: 0.32,
})

const drawLeaseStatus = (rng: Prng, end: string) => {
  // ISO dates compare correctly as text. A lease that ends on the last day itself already counts
  // as expired.
  if (end <= LAST_DAY) return 'Expired'
  return rng.chance(0.7) ? 'Active' : 'Renewed'
}

const makeLeases = (rng: Prng, units: Unit[], tenantCount: number) =>
  makeRows(1100, (id) => {
    const { UnitID, MarketRent } = pickInTurn(units, id - 1)
    const start = drawLeaseStart(rng)
    // Three of the six entries are 12, so half of the leases run for a year.
    const months = rng.pick([12, 12, 12, 18, 24, 36])
    const rent = round2(MarketRent * rng.float(0.95, 1.06, 3))
    // A month counts as 30 days here, so a lease of 12 months ends 360 days after its start.
    const end = addDaysIso(start, 30 * months)
    const status = drawLeaseStatus(rng, end)
    // The tenant is worked out without a draw and stays between 1 and tenantCount, which relies on
    // tenant ids running from 1 without gaps. With 760 tenants, lease 1 gives 7 + 1 = 8 and so
    // tenant 9. Collected rent is at most the monthly rent, and expired leases collect a smaller
    // share.
    return {
      LeaseID: id,
      UnitID,
      TenantID: ((7 * id + (id % 5)) % tenantCount) + 1,
      StartDate: start,
      EndDate: end,
      MonthlyRent: rent,
      CollectedRent: round2(rent * (status === 'Expired' ? rng.float(0.88, 0.98, 3) : rng.float(0.96, 1, 3))),
      LeaseTermMonths: months,
      Status: status,
    }
  })

/**
 * Even a property with no risk keeps a weight of 0.65, so it still gets requests; a risk of 1
 * gives 1.4.
 */
const PROPERTIES_BY_NEED = weighBy(CRESTLINE_PROPERTIES, ({ maintRisk }) => 0.65 + 0.75 * maintRisk)

const MAINT_CATEGORIES = byWeight(
  tableOf(
    ['Category', 'VendorName', 'usualCost', 'usualDays', 'weight'],
    [
      ['HVAC', 'Evenflow Climate Services', 1480, 4, 31],
      ['Plumbing', 'Clearline Plumbing Co', 1120, 3, 23],
      ['Roof & Exterior', 'High Gable Roofing', 1950, 7, 16],
      ['Unit Turnover', 'Fresh Key Turnovers', 960, 5, 14],
      ['Electrical', 'Brightwire Electric', 840, 2, 10],
      ['Appliances', 'Homestead Appliance Repair', 590, 2, 6],
    ],
  ),
)

const PRIORITIES = weighted({ Routine: 56, High: 29, Emergency: 15 })
const COST_BY_PRIORITY = { Routine: 0.85, High: 1.2, Emergency: 1.75 }

const drawOpenedDate = createDaySampler({
  weekdayWeights: [0.35, 1.28, 1.24, 1.22, 1.18, 1.15, 0.52],
  monthlyWeights: [1.34, 1.28, 1.06, 0.94, 0.92, 1.04, 1.16, 1.18, 0.96, 0.98, 1.14, 1.32],
  growthBias: 0.24,
  peakDates: {
    '2025-01-20': 2.6,
    '2025-07-18': 2.3,
    '2026-01-19': 2.8,
    '2026-07-24': 2.4,
    '2026-11-16': 2.2,
  },
})

const makeRequests = (rng: Prng, units: Unit[]) =>
  makeRows(1220, (id) => {
    const { PropertyID, maintRisk } = rng.pickWeighted(PROPERTIES_BY_NEED)
    const { Category, VendorName, usualCost, usualDays } = rng.pickWeighted(MAINT_CATEGORIES)
    const opened = drawOpenedDate(rng)
    const priority = rng.pickWeighted(PRIORITIES)
    // Risk counts a second time here, after making the property likelier to be drawn. An HVAC
    // emergency at risk 1 has a base of 1480 * 1.75 * 1.1 = 2849, which the later factor spreads
    // from 0.7 to 1.38 times that.
    const cost = usualCost * COST_BY_PRIORITY[priority] * (0.65 + 0.45 * maintRisk)
    // The unit is picked among those of the drawn property, so the two ids agree; this needs at
    // least one unit in each property. The shortest repair, an emergency of 2 usual days, gives
    // 1.1 and rounds to 1, so no request takes 0 days. Requests opened before the cutoff date are
    // all completed.
    return {
      RequestID: id,
      PropertyID,
      UnitID: rng.pick(units.filter((unit) => unit.PropertyID === PropertyID)).UnitID,
      OpenedDate: opened,
      Category,
      Priority: priority,
      VendorName,
      RepairCost: round2(cost * rng.float(0.7, 1.38, 3)),
      ResolutionDays: Math.round(usualDays * (priority === 'Emergency' ? 0.55 : rng.float(0.75, 1.45, 2))),
      Status: opened >= '2026-11-22' && rng.chance(0.45) ? 'In Progress' : 'Completed',
    }
  })

/**
 * The units and tenants are held in constants because later makers need them: leases take the
 * units and the number of tenants, requests take the units.
 */
export const seedCrestlineDb = seedFrom(
  { seed: 'tessarel:real-estate-property:v1', schema: SCHEMA },
  (rng) => {
    const units = makeUnits(rng)
    const tenants = makeTenants(rng)
    return {
      Properties: CRESTLINE_PROPERTIES,
      Units: units,
      Tenants: tenants,
      Leases: makeLeases(rng, units, tenants.length),
      MaintenanceRequests: makeRequests(rng, units),
    }
  },
)
