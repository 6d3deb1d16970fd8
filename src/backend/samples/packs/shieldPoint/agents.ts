/*
 * Builds the insurance agents, each placed at a US hub and given a channel tier that sets the
 * ranges of commission and premium target. A seed of its own keeps these draws apart from those of
 * policies and claims, so a change here doesn't shift their random stream.
 */
import { buildUsGeoPool } from '@/backend/samples/kit/hubs'
import { createPrng, pickInTurn, weighted } from '@/backend/samples/kit/prng'
import { drawFinanceName } from '@/backend/samples/packs/people'
import { wordsOf } from '@/shared/wordsOf'

const AGENCY_PREFIXES =
  wordsOf(`Anchor Beacon Cardinal Cornerstone Evergreen Frontier Granite Harbor Heritage Keystone Lakeside
  Larkspur Northfield Oakmont Pinnacle Redwood Sterling Summit`)

const CHANNEL_TIERS = weighted({
  'National Broker': 30,
  'Regional Agency': 34,
  Independent: 22,
  'Direct Digital': 14,
})

/** Targets are in thousands of dollars. */
const CHANNEL_TRAITS = {
  'National Broker': { commission: [13.5, 16.5], target: [850, 1650] },
  'Regional Agency': { commission: [11.5, 14.5], target: [520, 1080] },
  Independent: { commission: [10, 13], target: [290, 680] },
  'Direct Digital': { commission: [5.5, 8], target: [290, 680] },
} as const

export const buildDeterministicAgents = () => {
  const rng = createPrng('insurance-claims:agents:v1')
  // The 18 prefixes are used in turn, so indexes 0 and 18 both start with Anchor.
  return buildUsGeoPool(36).map(({ city, state, region }, index) => {
    // The tier has to be drawn first, because it selects both ranges below.
    const tier = rng.pickWeighted(CHANNEL_TIERS)
    const { commission, target } = CHANNEL_TRAITS[tier]
    return {
      AgentID: index + 1,
      AgentName: drawFinanceName(rng),
      AgencyName: `${pickInTurn(AGENCY_PREFIXES, index)} ${city} Insurance Partners`,
      Region: region,
      State: state,
      ChannelTier: tier,
      CommissionPct: rng.float(commission[0], commission[1], 1),
      TargetPremiumK: rng.float(target[0], target[1], 1),
    }
  })
}
