/*
 * Builds the hospitals, departments and providers that the encounter generator draws on. Besides
 * table columns, the rows carry generation inputs such as weight, cost and stayDays, for which the
 * schema has no columns. Facilities must exist before providers, because a provider row holds its
 * facility and department objects and so spares later steps a lookup.
 */
import { US_STATES_GEO } from '@/backend/samples/kit/hubs'
import { byWeight, jitterCoord, type Prng, pickInTurn, type Weighted } from '@/backend/samples/kit/prng'
import { makeRows, tableOf } from '@/backend/samples/kit/rows'
import { HEALTH_FIRST_NAMES, HEALTH_LAST_NAMES } from '@/backend/samples/packs/people'

/**
 * The weight applies to one facility, not to the type as a whole: six academic centers weigh 84
 * together, ten regional hospitals 60. The beds pair is a range, and cost multiplies a
 * department's daily cost.
 */
const FACILITY_TYPES = tableOf(
  ['type', 'count', 'beds', 'cost', 'weight'],
  [
    ['Academic Medical Center', 6, [420, 680], 1.38, 14],
    ['Regional Hospital', 10, [180, 380], 1, 6],
    ['Specialty Center', 6, [90, 175], 1.18, 3],
    ['Urgent Care', 6, [24, 60], 0.68, 3],
  ],
)

const CAREBRIDGE_FACILITY_SUFFIXES = [
  'Medical Center',
  'Regional Hospital',
  'Heart & Spine Institute',
  'Clinical Campus',
  'Memorial Hospital',
  'Specialty Pavilion',
]

/**
 * Keeps a hub only if it is the first listed for its state, so neighboring facilities in the
 * sequence fall in different states.
 */
const FIRST_HUB_OF_EACH_STATE = US_STATES_GEO.filter(
  (hub) => hub === US_STATES_GEO.find(({ state }) => state === hub.state),
)

/**
 * Repeats a type's traits as often as its count says, then numbers the flattened list, giving 6 +
 * 10 + 6 + 6 = 28 facilities with ids from 1.
 */
export const makeFacilities = (rng: Prng) =>
  FACILITY_TYPES.flatMap((traits) => makeRows(traits.count, () => traits)).map(
    ({ type, beds, cost, weight }, index) => {
      const { city, state, region, lat, lon } = pickInTurn(FIRST_HUB_OF_EACH_STATE, index)
      return {
        FacilityID: index + 1,
        FacilityName: `CareBridge ${city} ${pickInTurn(CAREBRIDGE_FACILITY_SUFFIXES, index)}`,
        FacilityType: type,
        City: city,
        State: state,
        Region: region,
        BedCount: rng.int(beds[0], beds[1]),
        Latitude: jitterCoord(rng, lat, 0.04),
        Longitude: jitterCoord(rng, lon, 0.04),
        cost,
        weight,
      }
    },
  )

export type Facility = ReturnType<typeof makeFacilities>[number]

export const CAREBRIDGE_DEPARTMENTS = tableOf(
  [
    'DepartmentID',
    'DepartmentName',
    'DepartmentCode',
    'CostCenter',
    'AcuityLevel',
    'weight',
    'dailyCost',
    'stayDays',
    'diagnosis',
  ],
  [
    [1, 'Cardiology', 'CARD', 'CC-4100', 'Critical', 22, 3450, 4.8, 'Cardiac Care'],
    [2, 'Oncology', 'ONCO', 'CC-4200', 'Critical', 17, 3820, 4.4, 'Oncology Infusion'],
    [3, 'Orthopedics', 'ORTH', 'CC-4300', 'High', 15, 2950, 3.6, 'Orthopedic Surgery'],
    [4, 'Emergency Medicine', 'EMER', 'CC-4400', 'Critical', 16, 2280, 1.8, 'Trauma & Injury'],
    [5, 'Neurology', 'NEUR', 'CC-4500', 'High', 10, 3150, 4.1, 'Neurological Acute'],
    [6, 'Pulmonology', 'PULM', 'CC-4600', 'High', 8, 2480, 3.5, 'Respiratory & Flu'],
    [7, 'Internal Medicine', 'INTM', 'CC-4700', 'Moderate', 7, 1760, 2.9, 'Chronic Metabolic'],
    [8, 'Pediatrics', 'PEDI', 'CC-4800', 'Standard', 5, 1420, 1.9, 'Preventive Care'],
  ],
)

const BUSY_DEPARTMENTS = byWeight(CAREBRIDGE_DEPARTMENTS)

/** Every facility and every department has one at least. */
export const makeProviders = (rng: Prng, facilities: Weighted<Facility>) =>
  makeRows(120, (id) => {
    // The first 28 providers take the facilities in order and the first 8 also take the
    // departments in order; past the end of a list the lookup is undefined and a weighted draw
    // steps in. Provider 20 thus gets facility 20 but a random department. With fewer providers
    // than facilities, some would stay unstaffed.
    const facility = facilities.items[id - 1] ?? rng.pickWeighted(facilities)
    const department = CAREBRIDGE_DEPARTMENTS[id - 1] ?? rng.pickWeighted(BUSY_DEPARTMENTS)
    return {
      ProviderID: id,
      FacilityID: facility.FacilityID,
      DepartmentID: department.DepartmentID,
      ProviderName: `Dr. ${pickInTurn(HEALTH_FIRST_NAMES, 5 * id + 1)} ${pickInTurn(HEALTH_LAST_NAMES, 7 * id + 3)}`,
      Specialty: department.DepartmentName,
      YearsExperience: rng.int(3, 28),
      facility,
      department,
    }
  })

export type Provider = ReturnType<typeof makeProviders>[number]
