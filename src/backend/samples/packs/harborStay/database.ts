/*
 * Generates the hotel sample's rows from one seeded random stream. Hotels and their room types are
 * fixed when the module loads; guests, bookings and reviews are then drawn in that order, because
 * a booking picks a guest and a review picks a finished stay. Prices flow from a hotel's base rate
 * through room type, season, year and channel into the revenue columns. Adding, removing or
 * reordering a draw shifts the values drawn after it, even in other tables.
 */
import { addDaysIso, createDaySampler } from '@/backend/samples/kit/days'
import { WORLD_CITIES_GEO } from '@/backend/samples/kit/hubs'
import { byWeight, type Prng, pickInTurn, round2, weighBy, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom, tableOf } from '@/backend/samples/kit/rows'
import { drawDigitalName } from '@/backend/samples/packs/people'
import { clamp } from '@/shared/clamp'
import { HARBOR_PROPERTIES } from './properties'
import { SCHEMA } from './schema'

const ROOM_KINDS = tableOf(
  ['RoomTypeName', 'RoomCategory', 'MaxGuests', 'rate', 'share', 'demand'],
  [
    ['Standard King', 'Standard', 2, 1, 0.45, 30],
    ['Deluxe Harbor', 'Deluxe', 3, 1.32, 0.32, 36],
    ['Executive Suite', 'Suite', 4, 1.85, 0.17, 24],
    ['Penthouse Loft', 'Penthouse', 4, 2.75, 0.06, 10],
  ],
)

/**
 * Gives each hotel one row per room kind, with ids running on across hotels: the third hotel's
 * Executive Suite is 2 * 4 + 2 + 1 = 11. A hotel of 100 rooms splits into 45, 32, 17 and 6. The
 * property reference stays on the row so that bookings can read style, stars and occupancy without
 * a lookup.
 */
const ROOM_TYPES = HARBOR_PROPERTIES.flatMap((property, propertyAt) =>
  ROOM_KINDS.map((kind, kindAt) => ({
    ...kind,
    RoomTypeID: propertyAt * ROOM_KINDS.length + kindAt + 1,
    PropertyID: property.PropertyID,
    BaseNightlyRate: round2(property.BaseAdr * kind.rate),
    RoomsAvailable: Math.max(4, Math.round(property.RoomCount * kind.share)),
    property,
  })),
)

const LOYALTY_TIERS = weighted({ Diamond: 12, Platinum: 20, Gold: 28, Silver: 22, Member: 18 })
const SEGMENTS = weighted({ Leisure: 42, Business: 30, 'VIP Loyalty': 16, Group: 12 })

const GUEST_COUNT = 650

/**
 * The id in the email keeps addresses distinct when two guests draw the same name, which the
 * UNIQUE constraint on Email needs.
 */
const makeGuests = (rng: Prng) =>
  makeRows(GUEST_COUNT, (id) => {
    const name = drawDigitalName(rng)
    const { country, region } = rng.pick(WORLD_CITIES_GEO)
    return {
      GuestID: id,
      GuestName: name,
      Email: `${name.toLowerCase().replace(' ', '.')}.${id}@example.com`,
      LoyaltyTier: rng.pickWeighted(LOYALTY_TIERS),
      HomeCountry: country,
      HomeRegion: region,
      GuestSegment: rng.pickWeighted(SEGMENTS),
      JoinDate: addDaysIso('2022-01-10', rng.int(0, 1200)),
    }
  })

const drawCheckIn = createDaySampler({
  weekdayWeights: [0.85, 0.72, 0.78, 0.88, 1.15, 1.65, 1.55],
  monthlyWeights: [0.78, 0.82, 0.96, 1.05, 1.16, 1.38, 1.48, 1.44, 1.12, 1.06, 0.94, 1.32],
  growthBias: 0.34,
  peakDates: {
    '2024-07-04': 2.6,
    '2024-12-27': 2.8,
    '2025-07-04': 2.7,
    '2025-11-27': 2.4,
    '2025-12-26': 2.9,
    '2026-07-03': 2.8,
    '2026-11-26': 2.6,
  },
})

const RATE_BY_MONTH: Record<string, number> = {
  '01': 0.9,
  '02': 0.9,
  '06': 1.18,
  '07': 1.18,
  '08': 1.18,
  '12': 1.22,
}
const RATE_BY_YEAR: Record<string, number> = { 2025: 1.04, 2026: 1.09 }

/**
 * Months without an entry use 1.02 and years without one use 1, so a day in July 2026 gives 1.18 *
 * 1.09 = 1.2862 and one in March 2024 gives 1.02.
 */
const rateOn = (day: string) =>
  (RATE_BY_MONTH[day.slice(5, 7)] ?? 1.02) * (RATE_BY_YEAR[day.slice(0, 4)] ?? 1)

/**
 * Popularity combines city, hotel style and room kind: a Deluxe Harbor room in a Resort weighs
 * 1.25 * 36 = 45 times its city's weight.
 */
const WANTED_ROOMS = weighBy(ROOM_TYPES, ({ property, demand }) => property.demandWeight * demand)

const CHANNELS = byWeight(
  tableOf(
    ['name', 'weight', 'rate', 'mostNights', 'cancellations'],
    [
      ['Direct Web', 38, 1.08, 5, 0.08],
      ['OTA Partner', 29, 0.92, 5, 0.16],
      ['Loyalty App', 16, 1.08, 5, 0.08],
      ['Corporate', 11, 0.96, 3, 0.08],
      ['Travel Agency', 6, 0.92, 5, 0.08],
    ],
  ),
)

/**
 * Compared with the check-in day as text, which works because ISO dates sort in date order. A stay
 * that begins on this very day still counts as checked out.
 */
const LAST_CHECKED_OUT = '2026-11-20'

const BOOKING_COUNT = 2200

const makeBookings = (rng: Prng, guests: ReturnType<typeof makeGuests>) =>
  makeRows(BOOKING_COUNT, (id) => {
    const { PropertyID, RoomTypeID, BaseNightlyRate, property } = rng.pickWeighted(WANTED_ROOMS)
    const isResort = property.PropertyStyle === 'Resort'
    const { GuestID } = rng.pick(guests)
    const day = drawCheckIn(rng)
    const channel = rng.pickWeighted(CHANNELS)
    // Resorts ignore the channel's limit, so a Corporate booking can last six nights there but at
    // most three elsewhere.
    const nights = isResort ? rng.int(2, 6) : rng.int(1, channel.mostNights)
    const isCancelled = rng.chance(channel.cancellations)
    // A base rate of 400 on 2024-07-04 through Direct Web, with a random factor of 1, becomes 400
    // * 1.18 * 1.08 = 509.76.
    const rate = round2(BaseNightlyRate * rateOn(day) * channel.rate * rng.float(0.92, 1.1, 3))
    // A cancelled booking keeps its quoted NightlyRate, but its revenue columns and RevPAR become
    // 0. Averages of the rate therefore have to filter on status, while revenue sums come out the
    // same either way.
    const paidRate = isCancelled ? 0 : rate
    const room = round2(paidRate * nights)
    const extras = round2(room * (isResort ? rng.float(0.16, 0.34, 3) : rng.float(0.08, 0.22, 3)))
    return {
      BookingID: id,
      PropertyID,
      RoomTypeID,
      GuestID,
      CheckInDate: day,
      CheckOutDate: addDaysIso(day, nights),
      Nights: nights,
      BookingChannel: channel.name,
      BookingStatus: isCancelled ? 'Cancelled' : day > LAST_CHECKED_OUT ? 'Confirmed' : 'Checked Out',
      NightlyRate: rate,
      RoomRevenue: room,
      AncillaryRevenue: extras,
      TotalRevenue: round2(room + extras),
      RevPAR: round2(paidRate * property.TargetOccupancyPct),
      stars: property.StarRating,
    }
  })

const REVIEW_COUNT = 780

/** Spread evenly over the stays that are over, so that none is reviewed twice. */
const makeReviews = (rng: Prng, bookings: ReturnType<typeof makeBookings>) => {
  const stays = bookings.filter(({ BookingStatus }) => BookingStatus === 'Checked Out')
  const count = Math.min(REVIEW_COUNT, stays.length)
  // Because count never exceeds the number of stays, the step between picks is at least 1 and no
  // index repeats. With 1950 stays and 780 reviews the step is 2.5, giving indexes 0, 2, 5, 7 and
  // so on.
  return makeRows(count, (id) => {
    const { BookingID, PropertyID, CheckOutDate, stars } = pickInTurn(
      stays,
      Math.floor(((id - 1) * stays.length) / count),
    )
    // Ratings follow the hotel's stars: 4.9 + 0.45 would be 5.35 and is capped at 5. The two
    // sub-scores then vary around this result, and Sentiment is derived from it.
    const overall = round2(clamp(stars + rng.float(-0.65, 0.45, 2), 2.8, 5))
    return {
      ReviewID: id,
      BookingID,
      PropertyID,
      OverallRating: overall,
      CleanlinessScore: round2(clamp(overall + rng.float(-0.3, 0.3, 2), 3, 5)),
      ServiceScore: round2(clamp(overall + rng.float(-0.35, 0.35, 2), 2.8, 5)),
      Sentiment: overall >= 4.4 ? 'Promoter' : overall >= 3.7 ? 'Passive' : 'Detractor',
      ReviewDate: addDaysIso(CheckOutDate, rng.int(1, 8)),
    }
  })
}

export const seedHarborStayDatabase = seedFrom(
  { seed: 'harborstay-hospitality-seed-v1', schema: SCHEMA },
  (rng) => {
    const guests = makeGuests(rng)
    const bookings = makeBookings(rng, guests)
    return {
      Properties: HARBOR_PROPERTIES,
      RoomTypes: ROOM_TYPES,
      Guests: guests,
      Bookings: bookings,
      GuestReviews: makeReviews(rng, bookings),
    }
  },
)
