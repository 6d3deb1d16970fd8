/*
 * Generates an HR database from a seeded random source. Employees are made first; exits are then
 * drawn from those marked Exited, moves from those still Active, and salary history from everyone.
 * The random draws share one sequence, so adding, removing or reordering a draw changes the values
 * that follow it.
 */
import { addDaysIso, createDaySampler, LAST_DAY, spreadOverLastYear } from '@/backend/samples/kit/days'
import { byWeight, type Prng, pickInTurn, round2, type Weighted, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom } from '@/backend/samples/kit/rows'
import { drawFinanceName } from '@/backend/samples/packs/people'
import { HR_DEPARTMENTS, HR_LEVELS, HR_LOCATIONS } from './organization'
import { SCHEMA } from './schema'

const DEPARTMENTS = byWeight(HR_DEPARTMENTS)
const LOCATIONS = byWeight(HR_LOCATIONS)
const LEVELS = byWeight(HR_LEVELS)

const MAKERS_WORK_MODES = weighted({ Hybrid: 46, Remote: 42, Onsite: 12 })
const OTHER_WORK_MODES = weighted({ Hybrid: 50, Onsite: 28, Remote: 22 })

/**
 * Department sets the base chance and level scales it: an Engineering IC2 has 0.19 × 1.25 =
 * 0.2375, and a senior level outside Sales and Engineering has 0.13 × 0.82, about 0.107.
 */
const exitChanceOf = (department: string, level: string) =>
  (department === 'Sales' ? 0.24 : department === 'Engineering' ? 0.19 : 0.13) *
  (level === 'IC2' || level === 'IC3' ? 1.25 : 0.82)

const makeEmployees = (rng: Prng) =>
  makeRows(620, (id) => {
    // The first employees take the departments one by one, so each has at least one member; later
    // ids fall through to a weighted draw. Locations work the same way.
    const {
      DepartmentID,
      DepartmentName: department,
      salaryMean,
    } = HR_DEPARTMENTS[id - 1] ?? rng.pickWeighted(DEPARTMENTS)
    const { LocationID, Region, CostOfLaborIndex } = HR_LOCATIONS[id - 1] ?? rng.pickWeighted(LOCATIONS)
    const level = rng.pickWeighted(LEVELS)
    const workModes =
      department === 'Engineering' || department === 'Product' ? MAKERS_WORK_MODES : OTHER_WORK_MODES
    const tenure = rng.float(level.minTenure, level.maxTenure, 1)
    const compaRatio = round2(rng.triangular(0.84, 1, 1.18))
    // Tenure adds 2.2% a year, capped at 24%, so five years give a factor of 1.11 and the cap is
    // reached just before year eleven.
    const salary =
      salaryMean * level.salaryScale * CostOfLaborIndex * compaRatio * (1 + Math.min(0.24, tenure * 0.022))
    // Staff in the Remote region are always remote, whatever the department's mix. Salaries round
    // to the nearest 500. The first 30 ids stay Active, which keeps the departments and locations
    // seeded by those ids staffed. The lower-case department is carried along for the exit
    // generator.
    return {
      EmployeeID: id,
      DepartmentID,
      LocationID,
      FullName: drawFinanceName(rng),
      Level: level.name,
      WorkMode: Region === 'Remote' ? 'Remote' : rng.pickWeighted(workModes),
      HireDate: addDaysIso(LAST_DAY, -Math.round(tenure * 365)),
      TenureYears: tenure,
      BaseSalary: Math.round(salary / 500) * 500,
      BonusTargetPct: level.bonusPct,
      CompaRatio: compaRatio,
      EmploymentStatus: id > 30 && rng.chance(exitChanceOf(department, level.name)) ? 'Exited' : 'Active',
      department,
    }
  })

type Employee = ReturnType<typeof makeEmployees>[number]

const REVIEW_DATES = ['2024-03-01', '2024-09-01', '2025-03-01', '2025-09-01', '2026-03-01', '2026-09-01']
const CHANGE_TYPES = weighted({
  'Annual Merit': 62,
  Promotion: 18,
  'Market Adjustment': 12,
  'Initial Offer': 8,
})
const RAISES_PCT = {
  'Annual Merit': [2.5, 5.8],
  Promotion: [8.5, 14.5],
  'Market Adjustment': [5, 9],
  'Initial Offer': [2.5, 5.8],
} as const

const makeCompensationHistory = (rng: Prng, employees: Employee[]) =>
  makeRows(1340, (id) => {
    const { EmployeeID, BaseSalary } = pickInTurn(employees, id - 1)
    // Counts completed passes through the staff: with 620 employees, ids 1 to 620 are cycle 0 and
    // id 621 starts cycle 1.
    const cycle = Math.floor((id - 1) / employees.length)
    const type = rng.pickWeighted(CHANGE_TYPES)
    const [least, most] = RAISES_PCT[type]
    const raise = rng.float(least, most, 1)
    // Each cycle owns two review dates and the id's parity picks one. Employee 1 has ids 1, 621
    // and 1241, hence indexes 1, 3 and 5, so the dates move forward. The previous salary is worked
    // backwards from the raise: 100,000 after 4% was 96,153.85.
    return {
      CompID: id,
      EmployeeID,
      EffectiveDate: pickInTurn(REVIEW_DATES, 2 * cycle + (id % 2)),
      ChangeType: type,
      PreviousSalary: round2(BaseSalary / (1 + raise / 100)),
      NewSalary: BaseSalary,
      MeritPct: raise,
    }
  })

const drawEventDate = createDaySampler({
  weekdayWeights: [0.15, 1.45, 1.2, 1.15, 1.1, 1.05, 0.15],
  monthlyWeights: [1.45, 1.2, 1.25, 1.1, 1, 1.05, 0.9, 0.95, 1.35, 1.15, 0.9, 0.75],
  growthBias: 0.45,
  peakDates: {
    '2025-01-13': 3.2,
    '2025-03-03': 3.5,
    '2025-09-08': 3,
    '2026-01-12': 3.5,
    '2026-03-02': 3.8,
    '2026-09-14': 3.3,
  },
})

const EXIT_REASONS: Record<string, Weighted<string>> = {
  Engineering: weighted({
    'Compensation Gap': 42,
    'Return-to-Office': 28,
    'Career Growth': 16,
    'Manager Alignment': 9,
    Burnout: 5,
  }),
  Sales: weighted({
    'Compensation Gap': 38,
    Burnout: 26,
    'Career Growth': 18,
    'Manager Alignment': 12,
    Relocation: 6,
  }),
}
const USUAL_EXIT_REASONS = weighted({
  'Career Growth': 32,
  'Compensation Gap': 28,
  'Manager Alignment': 18,
  'Return-to-Office': 12,
  Relocation: 10,
})

/**
 * The first 95 rows use dates spread over the last year, so that period is covered evenly; the
 * rest are sampled. Only voluntary exits draw a reason, and departments without their own table
 * use the usual one.
 */
const makeExits = (rng: Prng, leavers: Employee[]) => {
  const evenDates = spreadOverLastYear(95)
  return makeRows(340, (number) => {
    const { EmployeeID, BaseSalary, department } = pickInTurn(leavers, number - 1)
    const isVoluntary = rng.chance(0.82)
    const costShare = department === 'Engineering' ? rng.float(0.55, 0.78, 2) : rng.float(0.38, 0.62, 2)
    return {
      EmployeeID,
      EventDate: evenDates[number - 1] ?? drawEventDate(rng),
      EventCategory: isVoluntary ? 'Voluntary Exit' : 'Involuntary Exit',
      ExitReason: isVoluntary
        ? rng.pickWeighted(EXIT_REASONS[department] ?? USUAL_EXIT_REASONS)
        : 'Performance Separation',
      ReplacementCost: round2(BaseSalary * costShare),
      IsAttrition: 1,
    }
  })
}

const MOVES = weighted({ 'Offer Accepted': 46, Promotion: 32, 'Internal Transfer': 22 })

/**
 * Moves carry zero cost and an IsAttrition of 0, so they can share a table with exits without
 * adding to attrition sums.
 */
const makeMoves = (rng: Prng, staff: Employee[]) => {
  const evenDates = spreadOverLastYear(190)
  return makeRows(780, (number) => ({
    EmployeeID: pickInTurn(staff, number - 1).EmployeeID,
    EventDate: evenDates[number - 1] ?? drawEventDate(rng),
    EventCategory: rng.pickWeighted(MOVES),
    ExitReason: 'Active Mobility',
    ReplacementCost: 0,
    IsAttrition: 0,
  }))
}

/**
 * The correction derives each department's headcount and budget from its active employees, so it
 * needs the employee rows in place.
 */
export const seedPeopleGridDatabase = seedFrom(
  {
    seed: 'hr-workforce:v1',
    schema: SCHEMA,
    // A department's budget pays those who work there.
    corrections: `UPDATE Departments SET (HeadcountTarget, AnnualBudget) = (
    SELECT COUNT(*), SUM(BaseSalary) FROM Employees
    WHERE DepartmentID = Departments.DepartmentID AND EmploymentStatus = 'Active'
  )`,
  },
  (rng) => {
    const employees = makeEmployees(rng)
    const whoAre = (status: string) => employees.filter(({ EmploymentStatus }) => EmploymentStatus === status)
    // Exits come first, so once numbered they hold EventID 1 to 340 and the moves follow from 341.
    const events = [...makeExits(rng, whoAre('Exited')), ...makeMoves(rng, whoAre('Active'))]
    return {
      Departments: HR_DEPARTMENTS,
      Locations: HR_LOCATIONS,
      Employees: employees,
      CompensationHistory: makeCompensationHistory(rng, employees),
      AttritionEvents: events.map((event, index) => ({ EventID: index + 1, ...event })),
    }
  },
)
