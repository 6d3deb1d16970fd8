/*
 * Generates the marketing database from a fixed seed, from channels down to daily figures and
 * conversions. Each level hands its channel and a growing `lift` to the next, so that revenue
 * reflects campaign type and device. All draws come from one generator, so adding, removing or
 * reordering any of them changes the rows that follow.
 */
import { createDaySampler, FIRST_DAY, generateDailyDates } from '@/backend/samples/kit/days'
import { namesOf } from '@/backend/samples/kit/names'
import { byWeight, type Prng, pickInTurn, round2, type Weighted, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom } from '@/backend/samples/kit/rows'
import { MARKETING_CHANNELS } from './channels'
import { SCHEMA } from './schema'

const THEMES = namesOf(`Spring Pipeline, Q4 Peak Promo, Enterprise Core, Category Capture, High-Intent Search,
  Renewal Nurture, Executive Summit, Holiday Surge, Product V3 Launch`)

const CAMPAIGN_TYPES = weighted({
  'Demand Gen': 38,
  Retargeting: 28,
  'Product Launch': 20,
  'Brand Awareness': 14,
})
/**
 * Needs the same keys as `CAMPAIGN_TYPES`, since the drawn type is looked up here.
 */
const LIFT_BY_TYPE = {
  'Demand Gen': 1.08,
  Retargeting: 1.24,
  'Product Launch': 0.96,
  'Brand Awareness': 0.72,
}
const REGIONS = weighted({ 'North America': 48, EMEA: 26, APAC: 16, LATAM: 10 })
const STATUSES = weighted({ Active: 3, Completed: 1, Paused: 1 })
/**
 * Start days are picked evenly, unlike the days of `drawDay`.
 */
const START_DAYS = generateDailyDates(FIRST_DAY, '2026-08-15')

/** `lift` is how much better than its channel's target something pays back. */
const makeCampaigns = (rng: Prng) =>
  makeRows(54, (id) => {
    // With 54 campaigns and 6 channels, each channel gets 9. Channels and themes pair up again
    // after 18 campaigns, so the number in the name keeps it unique: campaign 7 is "Paid Search —
    // Executive Summit #7".
    const channel = pickInTurn(MARKETING_CHANNELS, id - 1)
    const type = rng.pickWeighted(CAMPAIGN_TYPES)
    // `channel` and `lift` are not meant for the table; the ad sets read them.
    return {
      CampaignID: id,
      ChannelID: channel.ChannelID,
      CampaignName: `${channel.ChannelName} — ${pickInTurn(THEMES, id - 1)} #${id}`,
      CampaignType: type,
      Region: rng.pickWeighted(REGIONS),
      Budget: round2(rng.triangular(18_000, 48_000, 145_000)),
      Status: rng.pickWeighted(STATUSES),
      StartDate: rng.pick(START_DAYS),
      channel,
      lift: LIFT_BY_TYPE[type] * rng.float(0.84, 1.18, 2),
    }
  })

const DEVICES = weighted({ Desktop: 46, Mobile: 42, Tablet: 12 })
const LIFT_BY_DEVICE = { Desktop: 1.12, Mobile: 0.96, Tablet: 0.85 }
const CREATIVE_FORMATS = ['Video', 'Carousel', 'Search Text', 'Static Banner']
const AUDIENCES = ['High Intent', 'Lookalike', 'Enterprise ABM', 'Broad']

const makeAdSets = (rng: Prng, campaigns: ReturnType<typeof makeCampaigns>) =>
  makeRows(140, (id) => {
    // 140 ad sets over 54 campaigns give the first 32 campaigns three each and the others two.
    const { CampaignID, Region, channel, lift } = pickInTurn(campaigns, id - 1)
    const device = rng.pickWeighted(DEVICES)
    // Paid Search makes no draw here, so its ad sets use one random number fewer.
    const format = channel.ChannelName === 'Paid Search' ? 'Search Text' : rng.pick(CREATIVE_FORMATS)
    const audience = rng.pick(AUDIENCES)
    // `weight` sets how often an ad set is drawn later: 30 * 1.3 = 39 for Paid Search in North
    // America, but 8 for Lifecycle Email elsewhere.
    return {
      AdSetID: id,
      CampaignID,
      AdSetName: `${audience} · ${device} (${format})`,
      Device: device,
      CreativeFormat: format,
      AudienceTier: audience,
      channel,
      lift: lift * LIFT_BY_DEVICE[device],
      weight: channel.BaseWeight * (Region === 'North America' ? 1.3 : 1),
    }
  })

type AdSet = ReturnType<typeof makeAdSets>[number]

/**
 * Shared by the daily figures and the conversions, so both have their busy days at the same time.
 */
const drawDay = createDaySampler({
  weekdayWeights: [0.76, 1.08, 1.18, 1.22, 1.2, 1.06, 0.72],
  monthlyWeights: [0.88, 0.92, 1.06, 1.02, 1.08, 1.04, 0.94, 1.02, 1.14, 1.18, 1.42, 1.38],
  growthBias: 0.45,
  peakDates: { '2024-11-29': 3.5, '2025-11-28': 3.9, '2026-09-15': 3.2, '2026-11-27': 4.4 },
})

/**
 * Spend comes first and the rest follows from it. With 520 spent on Paid Search and factors of 1,
 * a click costs 2.45, which gives 212 clicks, and at a lift of 1 the revenue is 520 * 4.8 = 2496.
 * At 240 for each conversion that makes 10 conversions.
 */
const makePerformance = (rng: Prng, adSets: Weighted<AdSet>) =>
  makeRows(2550, (id) => {
    const { AdSetID, CampaignID, channel, lift } = rng.pickWeighted(adSets)
    const day = drawDay(rng)
    const spend = round2(rng.triangular(140, 520, 2150))
    const costPerClick = Math.max(0.25, channel.AvgCPC * rng.float(0.82, 1.22, 2))
    // The present channels stay above the floor of 12: even 140 / (6.8 * 1.22) gives 17 clicks.
    const clicks = Math.max(12, Math.round(spend / costPerClick))
    // The divisor is at most 0.048, so there are at least about 20 impressions for each click.
    const impressions = Math.round(clicks / rng.float(0.012, 0.048, 4))
    const revenue = round2(spend * Math.max(0.9, channel.TargetROAS * lift * rng.float(0.75, 1.28, 2)))
    return {
      PerformanceID: id,
      AdSetID,
      CampaignID,
      PerfDate: day,
      Impressions: impressions,
      Clicks: clicks,
      Spend: spend,
      Conversions: Math.max(1, Math.round(revenue / rng.float(145, 340, 2))),
      AttributedRevenue: revenue,
    }
  })

const ATTRIBUTION_MODELS = weighted({ 'Data-Driven': 42, 'Last Touch': 28, 'First Touch': 18, Linear: 12 })
const CUSTOMER_TYPES = weighted({ New: 64, Returning: 36 })

const makeConversions = (rng: Prng, adSets: Weighted<AdSet>) =>
  makeRows(1450, (id) => {
    // The device is copied from the ad set rather than drawn, so the two agree. These rows are
    // drawn on their own and do not add up to the `Conversions` of the daily figures.
    const { AdSetID, CampaignID, Device } = rng.pickWeighted(adSets)
    return {
      ConversionID: id,
      CampaignID,
      AdSetID,
      Device,
      OrderValue: round2(rng.triangular(85, 230, 980)),
      ConversionDate: drawDay(rng),
      AttributionModel: rng.pickWeighted(ATTRIBUTION_MODELS),
      CustomerType: rng.pickWeighted(CUSTOMER_TYPES),
    }
  })

export const seedMarketingDatabase = seedFrom({ seed: 'marketing-adtech:v1', schema: SCHEMA }, (rng) => {
  const campaigns = makeCampaigns(rng)
  // The running sums are built once for both tables that draw from them, and `items` still holds
  // the rows to insert.
  const adSets = byWeight(makeAdSets(rng, campaigns))
  // The order counts twice: parents must be inserted before the rows that refer to them, and the
  // daily figures must draw from the generator before the conversions do.
  return {
    Channels: MARKETING_CHANNELS,
    Campaigns: campaigns,
    AdSets: adSets.items,
    DailyPerformance: makePerformance(rng, adSets),
    Conversions: makeConversions(rng, adSets),
  }
})
