/*
 * Generates the streaming subscribers from weighted tables of countries, tiers and account
 * statuses. The draws come from the caller's generator, so their order decides the data. Beside
 * its table columns a row carries a watch-time factor, which session generation multiplies into
 * the hours. The weighted country list is shared with the code that places creators.
 */
import { addDaysIso } from '@/backend/samples/kit/days'
import { byWeight, type Prng, weighted } from '@/backend/samples/kit/prng'
import { makeRows, tableOf } from '@/backend/samples/kit/rows'
import { drawDigitalName } from '@/backend/samples/packs/people'

const COUNTRIES = tableOf(
  ['country', 'region', 'weight'],
  [
    ['United States', 'North America', 22],
    ['Canada', 'North America', 8],
    ['United Kingdom', 'EMEA', 11],
    ['Germany', 'EMEA', 9],
    ['France', 'EMEA', 7],
    ['Spain', 'EMEA', 5],
    ['Italy', 'EMEA', 5],
    ['Netherlands', 'EMEA', 4],
    ['Sweden', 'EMEA', 4],
    ['Norway', 'EMEA', 3],
    ['Ireland', 'EMEA', 3],
    ['United Arab Emirates', 'EMEA', 4],
    ['Japan', 'APAC', 9],
    ['South Korea', 'APAC', 7],
    ['Australia', 'APAC', 7],
    ['India', 'APAC', 8],
    ['Singapore', 'APAC', 4],
    ['New Zealand', 'APAC', 3],
    ['Brazil', 'LATAM', 8],
    ['Mexico', 'LATAM', 6],
    ['Chile', 'LATAM', 3],
    ['Argentina', 'LATAM', 4],
  ],
)

export const MEDIA_COUNTRIES = byWeight(COUNTRIES)

const HOURS_BY_REGION = { 'North America': 1.32, EMEA: 1.12, APAC: 1.05, LATAM: 0.86 }

const TIERS = weighted({ 'Premium 4K': 36, 'Standard HD': 40, 'Ad-Supported': 24 })
const TIER_TRAITS = {
  'Premium 4K': { fee: 19.99, hours: 1.38 },
  'Standard HD': { fee: 13.99, hours: 1.06 },
  'Ad-Supported': { fee: 6.99, hours: 0.84 },
}

const STATUSES = weighted({ Active: 86, Paused: 8.4, Churned: 5.6 })

const SUB_COUNT = 750

/** Every country has one at least. `hours` is how much longer than others someone watches. */
export const makeSubscribers = (rng: Prng) =>
  makeRows(SUB_COUNT, (id) => {
    // Ids 1 to 22 walk through COUNTRIES in order, without a draw; from id 23 the index runs past
    // the table and the weights decide.
    const { country, region } = COUNTRIES[id - 1] ?? rng.pickWeighted(MEDIA_COUNTRIES)
    const name = drawDigitalName(rng, '_')
    const tier = rng.pickWeighted(TIERS)
    // The id at the end keeps handles apart when two subscribers draw the same name, as Handle is
    // UNIQUE. A Premium 4K viewer in North America gets hours of 1.38 × 1.32 ≈ 1.82.
    return {
      SubscriberID: id,
      Handle: `@${name.toLowerCase()}${id}`,
      Country: country,
      Region: region,
      SubscriptionTier: tier,
      MonthlyFee: TIER_TRAITS[tier].fee,
      JoinDate: addDaysIso('2023-01-01', rng.int(0, 1260)),
      AccountStatus: rng.pickWeighted(STATUSES),
      hours: TIER_TRAITS[tier].hours * HOURS_BY_REGION[region],
    }
  })

export type Subscriber = ReturnType<typeof makeSubscribers>[number]
