import { INTERNATIONAL_HUBS, type LocationHub, US_LOCATION_HUBS } from './locationHubs'

const SAMPLE_CUSTOMER_COUNT = 260
const INTERNATIONAL_COUNT = 50

/** Every hub once, then copies by weight until there are enough. */
const expandWeightedHubs = (hubs: readonly LocationHub[], count: number): LocationHub[] => {
  const oneRound = hubs.flatMap((hub) =>
    Array<LocationHub>(Math.max(1, Math.round(hub.weight / 2))).fill(hub),
  )
  const places = [...hubs]
  while (places.length < count) places.push(...oneRound)
  return places.slice(0, count)
}

/** One hub for each customer: every fifth sits abroad, until those places are taken. */
export const placeCustomers = (): LocationHub[] => {
  const places = expandWeightedHubs(US_LOCATION_HUBS, SAMPLE_CUSTOMER_COUNT - INTERNATIONAL_COUNT)
  const abroad = expandWeightedHubs(INTERNATIONAL_HUBS, INTERNATIONAL_COUNT)
  for (const [index, hub] of abroad.entries()) places.splice(index * 5 + 4, 0, hub)
  return places
}
