import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { MKTG_SLUG } from '@/backend/samples/packs/slugs'
import { DELIVERY_SQL, ROAS_SQL } from './schema'

const id = itemIdsOf(MKTG_SLUG).query

const RESULTS_SQL = `ROUND(SUM(dp.Spend), 2) AS Spend,
  ROUND(SUM(dp.AttributedRevenue), 2) AS AttributedRevenue,
  SUM(dp.Conversions) AS Conversions,
  ${ROAS_SQL}
${DELIVERY_SQL}`

export const MARKETING_QUERIES = {
  attribution: makeSavedQuery({
    id: id('attribution-decomp'),
    name: 'Attributed Revenue Root-Cause Dataset',
    sql: `
SELECT
  ch.ChannelName AS Channel,
  ca.CampaignType, ca.Region, ad.Device, ad.CreativeFormat, dp.PerfDate,
  ROUND(dp.Spend, 2) AS Spend,
  dp.Conversions,
  ROUND(dp.AttributedRevenue, 2) AS AttributedRevenue
${DELIVERY_SQL}
INNER JOIN AdSets ad ON ad.AdSetID = dp.AdSetID;`,
    queryGraphIr: makeWizardIr({
      tables: [
        { name: 'DailyPerformance', alias: 'dp' },
        { name: 'AdSets', alias: 'ad' },
        { name: 'Campaigns', alias: 'ca' },
        { name: 'Channels', alias: 'ch' },
      ],
      joins: [
        { source: 'dp.AdSetID', target: 'ad.AdSetID' },
        { source: 'dp.CampaignID', target: 'ca.CampaignID' },
        { source: 'ca.ChannelID', target: 'ch.ChannelID' },
      ],
      columns: [
        { field: 'ch.ChannelName', alias: 'Channel' },
        'ca.CampaignType',
        'ca.Region',
        'ad.Device',
        'ad.CreativeFormat',
        'dp.PerfDate',
        'dp.Spend',
        'dp.Conversions',
        'dp.AttributedRevenue',
      ],
    }),
  }),
  conversionModels: makeSavedQuery({
    id: id('conversion-models'),
    name: 'Conversions by Channel & Attribution Model',
    sql: `
SELECT
  ch.ChannelName AS Channel,
  co.AttributionModel,
  co.Device,
  COUNT(co.ConversionID) AS Conversions,
  ROUND(SUM(co.OrderValue), 2) AS ConversionRevenue
FROM Conversions co
INNER JOIN Campaigns ca ON ca.CampaignID = co.CampaignID
INNER JOIN Channels ch ON ch.ChannelID = ca.ChannelID
GROUP BY ch.ChannelName, co.AttributionModel, co.Device
ORDER BY ConversionRevenue DESC;`,
    queryGraphIr: makeWizardIr({
      tables: [
        { name: 'Conversions', alias: 'co' },
        { name: 'Campaigns', alias: 'ca' },
        { name: 'Channels', alias: 'ch' },
      ],
      joins: [
        { source: 'co.CampaignID', target: 'ca.CampaignID' },
        { source: 'ca.ChannelID', target: 'ch.ChannelID' },
      ],
      columns: [
        { field: 'ch.ChannelName', aggregate: 'GROUP_BY', alias: 'Channel' },
        { field: 'co.AttributionModel', aggregate: 'GROUP_BY' },
        { field: 'co.Device', aggregate: 'GROUP_BY' },
        { field: 'co.ConversionID', aggregate: 'COUNT', alias: 'Conversions' },
        {
          expression: 'ROUND(SUM(co.OrderValue), 2)',
          alias: 'ConversionRevenue',
          sort: 'DESC',
          sortOrder: 1,
        },
      ],
    }),
  }),
  campaignResults: makeSavedQuery({
    id: id('campaign-scatter'),
    name: 'Campaign Spend vs. Attributed Revenue',
    sql: `
SELECT
  ca.CampaignName,
  ch.ChannelName AS Channel,
  ca.CampaignType,
  ${RESULTS_SQL}
GROUP BY ca.CampaignID, ca.CampaignName, ch.ChannelName, ca.CampaignType
ORDER BY AttributedRevenue DESC;`,
  }),
  channelResults: makeSavedQuery({
    id: id('channel-roas'),
    name: 'ROAS & Efficiency by Channel',
    sql: `
SELECT
  ch.ChannelName AS Channel,
  ${RESULTS_SQL}
GROUP BY ch.ChannelName
ORDER BY ROAS DESC;`,
  }),
  monthlyEfficiency: makeSavedQuery({
    id: id('scorecard-kpis'),
    name: 'Monthly Marketing Efficiency & Paid Mix',
    sql: `
SELECT
  SUBSTR(dp.PerfDate, 1, 7) || '-01' AS MonthDate,
  ROUND(SUM(dp.AttributedRevenue) / NULLIF(SUM(dp.Spend), 0), 2) AS BlendedROAS,
  ROUND(SUM(dp.Spend) / NULLIF(SUM(dp.Conversions), 0), 2) AS CPA,
  ROUND(100.0 * SUM(dp.Conversions) / NULLIF(SUM(dp.Clicks), 0), 2) AS ConversionRatePct,
  ROUND(100.0 * SUM(CASE WHEN ch.ChannelGroup = 'Paid' THEN dp.AttributedRevenue ELSE 0 END)
    / NULLIF(SUM(dp.AttributedRevenue), 0), 1) AS PaidRevMixPct
${DELIVERY_SQL}
GROUP BY SUBSTR(dp.PerfDate, 1, 7)
ORDER BY MonthDate ASC;`,
  }),
}
