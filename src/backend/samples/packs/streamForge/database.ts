/*
 * Generates the rows of the streaming database from one fixed seed. Creators are computed from
 * their ids alone, while titles, subscribers, sessions and events draw from the shared generator.
 * Sessions and events refer to rows made earlier, so those have to exist first. Titles and
 * subscribers also carry factors that have no column in the schema and serve to shape the
 * sessions. Adding, removing or reordering a draw changes the data that follows it.
 */
import { addDaysIso, createDaySampler, isoQuarter } from '@/backend/samples/kit/days'
import { byWeight, type Prng, pickInTurn, round2, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom, tableOf } from '@/backend/samples/kit/rows'
import { wordsOf } from '@/shared/wordsOf'
import { MEDIA_COUNTRIES, makeSubscribers, type Subscriber } from './audience'
import { SCHEMA } from './schema'

const MEDIA_GENRES = byWeight(
  tableOf(
    ['genre', 'weight', 'hoursBoost'],
    [
      ['Sci-Fi', 24, 1.38],
      ['Thriller', 20, 1.26],
      ['Sports Live', 17, 1.32],
      ['Comedy', 14, 0.92],
      ['Documentary', 10, 0.88],
      ['Gaming Live', 9, 1.18],
      ['Kids & Family', 6, 0.82],
    ],
  ),
)

const STUDIO_TYPES = ['In-House Original', 'Indie Studio', 'Global Partner', 'Esports League']
const STUDIO_PREFIXES = wordsOf('Aperture Nova Kinetix Vortex Lumen Pulse Solstice Frame Helios Prism')
const STUDIO_SUFFIXES = wordsOf('Studios Pictures Originals Media Interactive')

const CREATOR_COUNT = 45

/**
 * No draw is made here, so these rows don't depend on the seed. The suffix index is 0 for ids 1 to
 * 9 and reaches 4 for ids 37 to 45, which gives each of the five suffixes nine creators.
 */
const CREATORS = makeRows(CREATOR_COUNT, (id) => ({
  CreatorID: id,
  CreatorName: `${pickInTurn(STUDIO_PREFIXES, id - 1)} ${pickInTurn(STUDIO_SUFFIXES, Math.floor((id - 1) / 9))} #${id}`,
  StudioType: pickInTurn(STUDIO_TYPES, id),
  OriginCountry: pickInTurn(MEDIA_COUNTRIES.items, 3 * id).country,
  PrimaryGenre: pickInTurn(MEDIA_GENRES.items, id - 1).genre,
}))

const TITLE_ADJECTIVES = wordsOf('Quantum Velvet Hidden Shadow Orbital')
const TITLE_NOUNS = wordsOf('Voyage Echoes Signal')

const TITLE_COUNT = 120

/**
 * Adjectives repeat every 5 titles, nouns every 3 and seasons every 4, so a full name comes round
 * again after 60; TitleID tells such titles apart. An original Sci-Fi title gets a boost of 1.38 ×
 * 1.18 ≈ 1.63 and a weight of 24 × 1.25 = 30.
 */
const makeTitles = (rng: Prng) =>
  makeRows(TITLE_COUNT, (id) => {
    const { genre, weight, hoursBoost } = rng.pickWeighted(MEDIA_GENRES)
    const isOriginal = rng.chance(0.58)
    return {
      TitleID: id,
      CreatorID: pickInTurn(CREATORS, id - 1).CreatorID,
      TitleName: `${pickInTurn(TITLE_ADJECTIVES, id - 1)} ${pickInTurn(TITLE_NOUNS, id - 1)} S${(id % 4) + 1}`,
      Genre: genre,
      ContentOrigin: isOriginal ? 'Original' : 'Licensed',
      ReleaseDate: addDaysIso('2023-01-15', rng.int(0, 1280)),
      RuntimeMinutes: genre.endsWith('Live') ? rng.int(95, 195) : rng.int(42, 138),
      ProductionBudgetM: isOriginal ? rng.float(4.5, 42, 1) : rng.float(0.8, 12, 1),
      hoursBoost: hoursBoost * (isOriginal ? 1.18 : 0.92),
      weight: weight * (isOriginal ? 1.25 : 0.85),
    }
  })

/**
 * Used for sessions and subscription events alike, so both follow the same seasonal pattern and
 * peak dates.
 */
const drawDay = createDaySampler({
  weekdayWeights: [1.58, 0.78, 0.82, 0.86, 0.94, 1.38, 1.66],
  monthlyWeights: [1.22, 1.14, 1.02, 0.94, 0.9, 0.86, 0.92, 0.96, 1.05, 1.12, 1.24, 1.36],
  growthBias: 0.45,
  peakDates: {
    '2024-11-29': 2.5,
    '2024-12-25': 2.8,
    '2025-02-09': 2.6,
    '2025-12-25': 2.9,
    '2026-02-08': 2.7,
    '2026-11-27': 2.6,
  },
})

const DEVICES = weighted({ 'Smart TV': 42, Mobile: 24, 'Game Console': 14, 'Web Browser': 12, Tablet: 8 })
const HOURS_BY_DEVICE = {
  'Smart TV': 1.42,
  Mobile: 0.82,
  'Game Console': 1.24,
  'Web Browser': 0.96,
  Tablet: 0.88,
}

const SESSION_COUNT = 3100

const makeSessions = (rng: Prng, subscribers: Subscriber[], titles: ReturnType<typeof makeTitles>) => {
  // Built once, outside the row callback, and reused for all 3100 sessions. A genre's weight
  // counts twice: in how many titles it gets, and in how often each is watched.
  const watchedTitles = byWeight(titles)
  return makeRows(SESSION_COUNT, (id) => {
    // Subscribers are picked without weights, so tier and region affect the length of a session,
    // not how many there are.
    const subscriber = rng.pick(subscribers)
    const title = rng.pickWeighted(watchedTitles)
    const device = rng.pickWeighted(DEVICES)
    const day = drawDay(rng)
    // A base draw of 1 for an original Sci-Fi title, on a Smart TV, by a Premium 4K viewer in
    // North America gives 1.6284 × 1.42 × 1.8216 ≈ 4.21 hours.
    const hours = round2(
      rng.triangular(0.2, 0.7, 2) * title.hoursBoost * HOURS_BY_DEVICE[device] * subscriber.hours,
    )
    // Completion centres on 84.72 for Smart TV, and +18 would make 102.72, hence the cap at 100.
    // The lowest case, Mobile at 75.12 − 18 = 57.12, needs no floor. Ad revenue is drawn for the
    // Ad-Supported tier alone; other tiers store 0 and use up no draw.
    return {
      SessionID: id,
      SubscriberID: subscriber.SubscriberID,
      TitleID: title.TitleID,
      SessionDate: day,
      QuarterLabel: isoQuarter(day),
      DeviceType: device,
      WatchHours: hours,
      CompletionPct: round2(Math.min(100, 62 + 16 * HOURS_BY_DEVICE[device] + rng.float(-18, 18, 1))),
      AdRevenue:
        subscriber.SubscriptionTier === 'Ad-Supported' ? round2(hours * rng.float(0.32, 0.68, 2)) : 0,
    }
  })
}

const EVENT_TYPES = weighted({ Subscribe: 40, Upgrade: 24, Downgrade: 12, Cancel: 16, Reactivate: 8 })

const EVENT_COUNT = 585

const makeEvents = (rng: Prng, subscribers: Subscriber[]) =>
  makeRows(EVENT_COUNT, (id) => {
    const { SubscriberID, SubscriptionTier, MonthlyFee: fee } = rng.pick(subscribers)
    const type = rng.pickWeighted(EVENT_TYPES)
    // The delta is looked up by event type: a Standard HD Cancel gives −13.99, while an Upgrade
    // gives 6 whatever the tier. The subscriber's own row stays as it was.
    return {
      EventID: id,
      SubscriberID,
      EventDate: drawDay(rng),
      EventType: type,
      PlanTier: SubscriptionTier,
      MonthlyDelta: { Subscribe: fee, Reactivate: fee, Upgrade: 6, Downgrade: -6, Cancel: -fee }[type],
    }
  })

export const seedStreamForgeDatabase = seedFrom(
  { seed: 'streamforge-media-seed-v1', schema: SCHEMA },
  (rng) => {
    // Subscribers and titles are made first because the sessions pick from both. In the result,
    // parent tables stand before the tables that reference them, and the keys are the table names
    // of the schema.
    const subscribers = makeSubscribers(rng)
    const titles = makeTitles(rng)
    return {
      Creators: CREATORS,
      Titles: titles,
      Subscribers: subscribers,
      WatchSessions: makeSessions(rng, subscribers, titles),
      SubscriptionEvents: makeEvents(rng, subscribers),
    }
  },
)
