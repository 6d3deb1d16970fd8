/*
 * Generates a factory quality database in which one risk figure links the tables. Plant,
 * automation level, shift and supplier multiply into the risk of a production run, which drives
 * its scrap and downtime and later the choice and cost of its inspections. All random values come
 * from one generator passed from step to step, so an added, removed or moved draw changes the
 * values after it. Suppliers come first, then runs, then inspections, as each step picks from the
 * one before.
 */
import { addDaysIso, createDaySampler, LAST_YEAR_START } from '@/backend/samples/kit/days'
import { namesOf } from '@/backend/samples/kit/names'
import { byWeight, type Prng, pickInTurn, round2, weighBy } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom, tableOf } from '@/backend/samples/kit/rows'
import { clamp } from '@/shared/clamp'
import { FORGEWORKS_PLANTS, MFG_INSPECTORS } from './plants'
import { SCHEMA } from './schema'

/**
 * The order carries meaning: material repeats every 5 names, country every 7, and the first 16
 * places fall into the two weaker tiers. A name put in the middle would shift all of these for the
 * names behind it.
 */
const MFG_SUPPLIER_NAMES =
  namesOf(`Ironvale Steel Corp, Rheinwerth Polymer AG, Kitano Microdevices Ltd, Sierra Norte Fasteners, Hanbit Bearing Co,
  Valtrena Alloys, Ashworth Resins Ltd, Copperline Circuits LLC, Falkner Schrauben GmbH, Mizuhara Precision Co,
  Aceros Altamar, Daeyun Polymer Works, Lombarda Microsistemi, Penhallow Fixings Ltd, Truespin Bearings Corp,
  Eisenhof Stahlwerk AG, Sakaide Composites Co, Tecnova Semiconductores, Woojin Bolt Industries, Cuscinetti Brenta,
  Calderwick Metals Ltd, Prairie Polymer LLC, Lichtenau Halbleiter GmbH, Tomioka Rivet Works, Rodamientos del Valle,
  Seorak Special Steel, Polimeri Adriatica, Fenwick Silicon Ltd, Granite Ridge Fastener Co, Kugelwerk Oberau AG`)

const MFG_MATERIAL_CATEGORIES = ['Steel Alloy', 'Polymers', 'Microchips', 'Fasteners', 'Precision Bearings']
const MFG_SUPPLIER_COUNTRIES = [
  'United States',
  'Germany',
  'Japan',
  'Mexico',
  'South Korea',
  'Italy',
  'United Kingdom',
]

/**
 * Riskier suppliers also get the greater weight, so poor quality shows in the data: the 6 on the
 * watchlist weigh 11.4 of 34.8 in all, about a third of the runs, though they are a fifth of the
 * 30 suppliers.
 */
const tierOf = (supplierId: number) => {
  if (supplierId <= 6) return { QualityTier: 'Tier 3 Watchlist', risk: 1.85, weight: 1.9 }
  if (supplierId <= 16) return { QualityTier: 'Tier 2 Approved', risk: 1.05, weight: 1.15 }
  return { QualityTier: 'Tier 1 Preferred', risk: 0.72, weight: 0.85 }
}

const makeSuppliers = (rng: Prng) =>
  MFG_SUPPLIER_NAMES.map((name, index) => ({
    SupplierID: index + 1,
    SupplierName: name,
    MaterialCategory: pickInTurn(MFG_MATERIAL_CATEGORIES, index),
    Country: pickInTurn(MFG_SUPPLIER_COUNTRIES, index),
    LeadTimeDays: rng.int(5, 28),
    ...tierOf(index + 1),
  }))

const MFG_PRODUCT_FAMILIES = tableOf(
  ['name', 'minCost', 'maxCost'],
  [
    ['Actuators', 34, 56],
    ['Gearboxes', 46, 72],
    ['Sensors', 22, 40],
    ['Control Units', 52, 84],
  ],
)

const MFG_AUTOMATION_LEVELS = tableOf(
  ['name', 'risk'],
  [
    ['Fully Automated', 0.76],
    ['Semi-Automated', 1.05],
    ['Manual Assist', 1.38],
  ],
)

/**
 * Gives each plant one line per automation level without a random draw. The plant, family and
 * automation objects stay on the row because makeRuns reads their factors.
 */
const LINES = FORGEWORKS_PLANTS.flatMap((plant) =>
  MFG_AUTOMATION_LEVELS.map((automation, index) => {
    const number = index + 1
    // Neighbouring lines take neighbouring families, so none repeats within a plant: plant 1 gets
    // Sensors, Control Units and Actuators.
    const family = pickInTurn(MFG_PRODUCT_FAMILIES, plant.PlantID + number)
    return {
      LineID: (plant.PlantID - 1) * MFG_AUTOMATION_LEVELS.length + number,
      PlantID: plant.PlantID,
      LineCode: `${plant.PlantCode}-L${number}`,
      LineName: `${plant.City} Line ${number} (${family.name})`,
      ProductFamily: family.name,
      AutomationLevel: automation.name,
      plant,
      family,
      automation,
    }
  }),
)

/**
 * Scrap and efficiency move in opposite directions: the night shift has the highest scrap factor
 * and the largest loss of efficiency.
 */
const MFG_SHIFTS = byWeight(
  tableOf(
    ['name', 'weight', 'shiftScrapMult', 'shiftOeeDelta'],
    [
      ['Day', 36, 0.72, 3.2],
      ['Swing', 32, 1.18, -1.9],
      ['Night', 32, 1.78, -6.4],
    ],
  ),
)

/**
 * July and August have the lowest month weights, 0.82 and 0.85, in step with the summer drop in
 * oeeDeltaOn.
 */
const drawRunDate = createDaySampler({
  weekdayWeights: [0.16, 1.25, 1.32, 1.32, 1.28, 1.18, 0.34],
  monthlyWeights: [0.98, 1.02, 1.08, 1.05, 1.04, 1.06, 0.82, 0.85, 1.04, 1.14, 1.18, 1.12],
  growthBias: 0.28,
  peakDates: {
    '2025-10-15': 2.2,
    '2025-11-12': 2.4,
    '2026-03-18': 2.1,
    '2026-09-22': 2.2,
    '2026-10-20': 2.5,
    '2026-11-10': 2.6,
  },
})

/** Better each year, and worse during the summer's maintenance. */
const oeeDeltaOn = (day: string) =>
  (Number(day.slice(0, 4)) - 2024) * 1.4 - (['07', '08'].includes(day.slice(5, 7)) ? 2.6 : 0)

const makeRuns = (rng: Prng, allSuppliers: ReturnType<typeof makeSuppliers>) => {
  // Plants with more scrap risk also run more often: a factor of 1 weighs 1.4, a factor of 2
  // weighs 2.05.
  const lines = weighBy(LINES, ({ plant }) => 0.75 + 0.65 * plant.scrapRiskFactor)
  const suppliers = byWeight(allSuppliers)
  return makeRows(2400, (id) => {
    const { LineID, plant, family, automation } = rng.pickWeighted(lines)
    const supplier = rng.pickWeighted(suppliers)
    const day = drawRunDate(rng)
    const shift = rng.pickWeighted(MFG_SHIFTS)
    // Before the plant's factor, this ranges from about 0.39 for an automated day run with a Tier
    // 1 supplier to about 4.54 for a manual night run with a Tier 3 one.
    const risk = plant.scrapRiskFactor * automation.risk * shift.shiftScrapMult * supplier.risk
    // One of three shifts gets a third of the daily capacity, so a plant of 3,000 units a day
    // makes 760 to 1,140 in a run.
    const produced = Math.round((plant.CapacityUnitsPerDay / 3) * rng.float(0.76, 1.14, 3))
    // The scrap rate stays between 0.8% and 14%, and at least 2 units are lost even in a tiny run.
    // At risk 2 and a middling draw of 1, 1,000 units lose 36.
    const scrapped = Math.max(
      2,
      Math.round(produced * clamp(0.018 * risk * rng.float(0.7, 1.35, 3), 0.008, 0.14)),
    )
    const unitCost = rng.float(family.minCost, family.maxCost, 2)
    // Automation below risk 1 adds points and above it takes them away. At a plant with offset 0,
    // a manual night run in March 2024 starts from 83.5 - 6.4 - 1.976, about 75.1.
    const usualOee =
      83.5 + plant.oeeOffset + shift.shiftOeeDelta + oeeDeltaOn(day) - (automation.risk - 1) * 5.2
    return {
      RunID: id,
      LineID,
      SupplierID: supplier.SupplierID,
      RunDate: day,
      Shift: shift.name,
      UnitsProduced: produced,
      UnitsScrapped: scrapped,
      DowntimeMinutes: Math.round(rng.triangular(8, 22 * risk, 135)),
      OeePct: round2(clamp(usualOee + rng.float(-3.4, 3.4, 2), 58.5, 96.8)),
      UnitCost: unitCost,
      ScrapCost: round2(scrapped * unitCost * rng.float(0.95, 1.15, 3)),
      risk,
    }
  })
}

const MFG_DEFECT_WEIGHTS = byWeight(
  tableOf(
    ['name', 'weight', 'baseCost', 'criticalChance'],
    [
      ['Tolerance Drift', 36, 920, 0.34],
      ['Weld Crack', 24, 1180, 0.44],
      ['Calibration Fault', 18, 760, 0.22],
      ['Raw Material Flaw', 14, 840, 0.28],
      ['Surface Blemish', 8, 420, 0.08],
    ],
  ),
)

const COST_BY_SEVERITY = { Critical: 1.85, Major: 1.15, Minor: 0.55 }

const makeInspections = (rng: Prng, runs: ReturnType<typeof makeRuns>) =>
  makeRows(1700, (id) => {
    // Of two runs, the riskier one is inspected.
    const [first, second] = [rng.pick(runs), rng.pick(runs)]
    const { RunID, RunDate, risk } = second.risk > first.risk ? second : first
    const { name, baseCost, criticalChance } = rng.pickWeighted(MFG_DEFECT_WEIGHTS)
    // A single draw decides the severity, so the three shares always fill the whole range: a Weld
    // Crack is critical below 0.44, major below 0.86 and minor for the rest.
    const draw = rng.next()
    const severity = draw < criticalChance ? 'Critical' : draw < criticalChance + 0.42 ? 'Major' : 'Minor'
    // The risk factor is capped at 2.6, which it reaches at a risk of about 4.27. A critical Weld
    // Crack at risk 1 costs 1180 * 1.85 * 1.03, about 2,248, before the random spread.
    const usualCost = baseCost * COST_BY_SEVERITY[severity] * Math.min(2.6, 0.55 + risk * 0.48)
    // Only minor defects can pass, and only they use up a draw for it, as && stops early for the
    // others.
    return {
      InspectionID: id,
      RunID,
      DefectCategory: name,
      Severity: severity,
      DefectsFound: Math.round(rng.triangular(2, 4.2 * risk, 38)),
      ScrapCost: round2(usualCost * rng.float(0.75, 1.3, 3)),
      InspectedDate: addDaysIso(RunDate, rng.chance(0.75) ? 0 : 1),
      PassedFlag: Number(severity === 'Minor' && rng.chance(0.45)),
      InspectorName: rng.pick(MFG_INSPECTORS),
    }
  })

/**
 * The budget correction reads ProductionRuns, so it depends on the generated rows being in place.
 * A plant without a run since LAST_YEAR_START would get NULL, the SUM of no rows.
 */
export const seedForgeWorksDb = seedFrom(
  {
    seed: 'tessarel:manufacturing-quality:v1',
    schema: SCHEMA,
    // A plant may scrap as much as in the last twelve months.
    corrections: `UPDATE Plants SET AnnualScrapBudget = (
    SELECT ROUND(SUM(ScrapCost)) FROM ProductionRuns INNER JOIN ProductionLines USING (LineID)
    WHERE PlantID = Plants.PlantID AND RunDate >= '${LAST_YEAR_START}'
  )`,
  },
  (rng) => {
    const suppliers = makeSuppliers(rng)
    const runs = makeRuns(rng, suppliers)
    return {
      Plants: FORGEWORKS_PLANTS,
      Suppliers: suppliers,
      ProductionLines: LINES,
      ProductionRuns: runs,
      QualityInspections: makeInspections(rng, runs),
    }
  },
)
