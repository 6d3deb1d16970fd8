/*
 * Generates the rows of the CareBridge database from one seeded random source. Facilities come
 * first, then providers placed in them, then patients living in the facilities' states, and
 * finally encounters that link a provider to a patient. Admission type, risk tier, department and
 * facility then shape stay, cost and readmission, so the figures correlate instead of being
 * independent noise. The steps share the generator, so adding, removing or reordering a draw
 * changes the values that come after it.
 */
import { createDaySampler } from '@/backend/samples/kit/days'
import { byWeight, type Prng, round2, type Weighted, weighBy, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom } from '@/backend/samples/kit/rows'
import { clamp } from '@/shared/clamp'
import {
  CAREBRIDGE_DEPARTMENTS,
  type Facility,
  makeFacilities,
  makeProviders,
  type Provider,
} from './hospitals'
import { SCHEMA } from './schema'

const AGE_BANDS = weighted({ '0-17': 9, '18-34': 16, '35-54': 26, '55-74': 32, '75+': 17 })
const PAYERS = weighted({ Medicare: 36, Commercial: 38, Medicaid: 18, 'Self-Pay': 8 })
const RISKS_OF_THE_OLD = weighted({ Low: 10, Moderate: 34, High: 38, Complex: 18 })
const RISKS_OF_THE_YOUNG = weighted({ Low: 34, Moderate: 36, High: 21, Complex: 9 })

const makePatients = (rng: Prng, facilities: Weighted<Facility>) =>
  makeRows(820, (id) => {
    // Drawn first because payer and risk both depend on it. At 75+ the Medicare share is 0.75 +
    // 0.25 * 0.36 = 84%, as the remaining quarter still draws from the general payer mix.
    const age = rng.pickWeighted(AGE_BANDS)
    return {
      PatientID: id,
      PatientCode: `PAT-${10_000 + id}`,
      AgeBand: age,
      PayerType: age === '75+' && rng.chance(0.75) ? 'Medicare' : rng.pickWeighted(PAYERS),
      State: rng.pickWeighted(facilities).State,
      RiskTier: rng.pickWeighted(age === '55-74' || age === '75+' ? RISKS_OF_THE_OLD : RISKS_OF_THE_YOUNG),
    }
  })

const drawAdmitDate = createDaySampler({
  weekdayWeights: [0.76, 1.32, 1.18, 1.12, 1.1, 1.05, 0.78],
  monthlyWeights: [1.42, 1.34, 1.08, 0.94, 0.88, 0.84, 0.86, 0.9, 0.98, 1.1, 1.22, 1.46],
  growthBias: 0.28,
  peakDates: { '2025-01-13': 2.2, '2025-12-15': 2.4, '2026-01-19': 2.5, '2026-02-02': 2.1, '2026-11-16': 2 },
})

const ADMISSION_TYPES = weighted({ Inpatient: 38, Emergency: 31, Outpatient: 21, Observation: 10 })

/**
 * The department is tested before the facility, so an emergency provider at an urgent care site
 * still gets Emergency or Inpatient.
 */
const drawAdmissionType = (rng: Prng, { facility, department }: Provider) => {
  if (department.DepartmentCode === 'EMER') return rng.chance(0.76) ? 'Emergency' : 'Inpatient'
  if (facility.FacilityType === 'Urgent Care') return rng.chance(0.75) ? 'Outpatient' : 'Observation'
  return rng.pickWeighted(ADMISSION_TYPES)
}

/**
 * Two-digit text, because it is compared with the month cut out of a YYYY-MM-DD day.
 */
const FLU_MONTHS = ['12', '01', '02']

const drawDiagnosis = (rng: Prng, { department }: Provider, day: string) => {
  if (FLU_MONTHS.includes(day.slice(5, 7)) && rng.chance(0.22)) return 'Respiratory & Flu'
  // The fallback picks from the full department list, so it can land on the provider's own
  // department again.
  return (rng.chance(0.78) ? department : rng.pick(CAREBRIDGE_DEPARTMENTS)).diagnosis
}

/**
 * The days pair limits the stay and the fee pair bounds a flat charge added to the daily cost. The
 * const assertion keeps the pairs as fixed-length tuples, so indexing them yields numbers.
 */
const ADMISSION_TRAITS = {
  Inpatient: { stay: 1.55, days: [0.8, 18.5], fee: [2200, 6800], readmissions: 0.19 },
  Emergency: { stay: 0.72, days: [0.8, 18.5], fee: [1100, 3200], readmissions: 0.14 },
  Observation: { stay: 0.55, days: [0.8, 18.5], fee: [350, 1400], readmissions: 0.04 },
  Outpatient: { stay: 0.22, days: [0.5, 1.5], fee: [350, 1400], readmissions: 0.04 },
} as const

const RISK_TRAITS = {
  Low: { stay: 0.78, readmissions: 0.85 },
  Moderate: { stay: 1, readmissions: 0.85 },
  High: { stay: 1.25, readmissions: 1.45 },
  Complex: { stay: 1.55, readmissions: 1.45 },
}

const READMISSION_CAUSES = weighted({
  'Medication Non-Adherence': 34,
  'Post-Op Infection': 24,
  'Chronic Flare-Up': 21,
  'Follow-Up Gap': 13,
  'Early Discharge': 8,
})

const makeEncounters = (rng: Prng, providers: Provider[], patients: ReturnType<typeof makePatients>) => {
  // Local patients are filtered once per provider here, not again for each of the 3,280
  // encounters.
  const busyProviders = weighBy(
    providers.map((provider) => ({
      ...provider,
      locals: patients.filter(({ State }) => State === provider.facility.State),
    })),
    ({ facility, department }) => facility.weight * department.weight,
  )
  return makeRows(3280, (id) => {
    const provider = rng.pickWeighted(busyProviders)
    const { ProviderID, FacilityID, DepartmentID, facility, department, locals } = provider
    // A provider whose state has no patients falls back to the whole pool; otherwise 84% of visits
    // are sure to be local.
    const { PatientID, RiskTier } = rng.pick(locals.length > 0 && rng.chance(0.84) ? locals : patients)
    const day = drawAdmitDate(rng)
    const type = drawAdmissionType(rng, provider)
    const { stay, days, fee, readmissions } = ADMISSION_TRAITS[type]
    const risk = RISK_TRAITS[RiskTier]
    // A high-risk inpatient in Cardiology gives 4.8 * 1.55 * 1.25 = 9.3 days. A factor of 2.05
    // would make that about 19.1, which the clamp cuts to 18.5.
    const usualDays = department.stayDays * stay * risk.stay
    const stayDays = round2(clamp(usualDays * rng.triangular(0.45, 0.95, 2.05), days[0], days[1]))
    // Those 9.3 days at an academic center cost 9.3 * 3450 * 1.38, about 44,277, before the fee is
    // added.
    const charges = stayDays * department.dailyCost * facility.cost + rng.float(fee[0], fee[1])
    const cost = round2(charges * rng.float(0.86, 1.18))
    // Highest for high-risk inpatients, 0.19 * 1.45 = 0.2755, so the product stays a valid
    // probability.
    const isReadmitted = rng.chance(readmissions * risk.readmissions)
    return {
      EncounterID: id,
      PatientID,
      FacilityID,
      DepartmentID,
      ProviderID,
      AdmitDate: day,
      AdmissionType: type,
      DiagnosisGroup: drawDiagnosis(rng, provider, day),
      LengthOfStayDays: stayDays,
      TotalCost: cost,
      ReimbursedAmount: round2(cost * rng.float(0.68, 0.91)),
      Readmitted30Day: Number(isReadmitted),
      ReadmissionCause: isReadmitted ? rng.pickWeighted(READMISSION_CAUSES) : 'None',
    }
  })
}

export const seedCareBridgeDatabase = seedFrom({ seed: 'carebridge-health-v1', schema: SCHEMA }, (rng) => {
  const facilities = byWeight(makeFacilities(rng))
  const providers = makeProviders(rng, facilities)
  const patients = makePatients(rng, facilities)
  return {
    Facilities: facilities.items,
    Departments: CAREBRIDGE_DEPARTMENTS,
    Providers: providers,
    Patients: patients,
    Encounters: makeEncounters(rng, providers, patients),
  }
})
