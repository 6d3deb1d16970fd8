/*
 * Generates the sample's customers from their running number alone, without a random source, so
 * that each build gives the same rows. First every customer gets a hub, then the number picks
 * names, segment, status and joining date and shifts the coordinates.
 */
import { addDaysIso } from '@/backend/samples/kit/days'
import { expandWeightedHubs } from '@/backend/samples/kit/hubs'
import { FIRST_NAMES, LAST_NAMES } from '@/backend/samples/kit/names'
import { pickInTurn, roundTo } from '@/backend/samples/kit/prng'
import { INTERNATIONAL_HUBS, type LocationHub, US_LOCATION_HUBS } from './locationHubs'
import { COMPANY_PREFIXES, COMPANY_SUFFIXES, SEGMENTS } from './vocabulary'

/** A number from -amplitude to +amplitude that looks random and is the same for a seed on every machine. */
const deterministicJitter = (seed: number, amplitude: number): number => {
  const noise = Math.sin(seed * 12.9898 + 78.233) * 43758.5453
  // The fraction lies from 0 up to 1, also for negative noise because floor rounds down; doubling
  // it and taking 1 off spreads it around zero.
  return roundTo(((noise - Math.floor(noise)) * 2 - 1) * amplitude, 4)
}

const SAMPLE_CUSTOMER_COUNT = 260
const INTERNATIONAL_COUNT = 50

/** One hub for each customer: every fifth sits abroad, until those places are taken. */
const placeCustomers = (): LocationHub[] => {
  const places = expandWeightedHubs(US_LOCATION_HUBS, SAMPLE_CUSTOMER_COUNT - INTERNATIONAL_COUNT, 2)
  const abroad = expandWeightedHubs(INTERNATIONAL_HUBS, INTERNATIONAL_COUNT, 2)
  // Each insertion moves the rest along, so the places abroad end up at positions 4, 9 and so on
  // to 249, which are customers 5, 10 to 250. The last ten customers are all in the United States.
  for (const [index, hub] of abroad.entries()) places.splice(index * 5 + 4, 0, hub)
  return places
}

const JOINING_DAYS = 520

/**
 * The id in the address keeps it unique, as the Email column demands, even when names repeat. The
 * joining day wraps around: customer 174 gets 522 % 520 = 2, which is 2023-06-03.
 */
const makeCustomer = (id: number, hub: LocationHub) => {
  const firstName = pickInTurn(FIRST_NAMES, 3 * id)
  const lastName = pickInTurn(LAST_NAMES, 5 * id + 2)
  const prefix = pickInTurn(COMPANY_PREFIXES, id - 1)
  const suffix = pickInTurn(COMPANY_SUFFIXES, Math.floor((id - 1) / 8))
  return {
    CustomerID: id,
    CompanyName: `${prefix} ${suffix} #${id}`,
    ContactName: `${firstName} ${lastName}`,
    Email: `${firstName}.${lastName}.${id}@example.com`.toLowerCase(),
    City: hub.city,
    State: hub.state,
    PostalCode: hub.postalCode,
    Country: hub.country,
    Region: hub.region,
    Latitude: roundTo(hub.latitude + deterministicJitter(11 * id, 0.09), 4),
    Longitude: roundTo(hub.longitude + deterministicJitter(17 * id, 0.11), 4),
    Segment: pickInTurn(SEGMENTS, id - 1 + (id % 3)),
    AccountStatus: id % 18 === 0 ? 'Inactive' : 'Active',
    CreatedAt: addDaysIso('2023-06-01', (3 * id) % JOINING_DAYS),
  }
}

export type Customer = ReturnType<typeof makeCustomer>

export const makeCustomers = (): Customer[] =>
  placeCustomers().map((hub, index) => makeCustomer(index + 1, hub))
