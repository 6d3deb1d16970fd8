/*
 * Builds the saved SQL queries of the marketing pack under its slug. Four of the five start from
 * DELIVERY_SQL, which ties daily delivery rows to their campaign and channel, and the other reads
 * Conversions. Fragments are pasted in as text, so each query has to use the aliases dp, ca and
 * ch.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { MKTG_SLUG } from '@/backend/samples/packs/slugs'
import { DELIVERY_SQL, ROAS_SQL } from './schema'

/**
 * Begins inside a SELECT list and ends after the joins, so a query puts its own columns before it
 * and GROUP BY after it.
 */
const RESULTS_SQL = `ROUND(SUM(dp.Spend), 2) AS Spend,
  ROUND(SUM(dp.AttributedRevenue), 2) AS AttributedRevenue,
  SUM(dp.Conversions) AS Conversions,
  ${ROAS_SQL}
${DELIVERY_SQL}`

/**
 * Some entries add a canvas form: its own unrounded SQL without a closing semicolon, or true. In
 * the monthly query NULLIF turns a zero divisor into NULL, whereas ROAS_SQL gives 0. The factor
 * 100.0 keeps integer counts from dividing as integers: 3 conversions on 40 clicks give 7.5. A
 * date such as 2026-03-14 is cut to 2026-03 and becomes 2026-03-01.
 */
export const queries = queriesOf(MKTG_SLUG, {
  'attribution-decomp': {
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
    canvas: `
SELECT
  ch.ChannelName AS Channel,
  ca.CampaignType, ca.Region, ad.Device, ad.CreativeFormat, dp.PerfDate, dp.Spend, dp.Conversions,
  dp.AttributedRevenue
FROM DailyPerformance dp
INNER JOIN AdSets ad ON dp.AdSetID = ad.AdSetID
INNER JOIN Campaigns ca ON dp.CampaignID = ca.CampaignID
INNER JOIN Channels ch ON ca.ChannelID = ch.ChannelID`,
  },
  'conversion-models': {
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
    canvas: true,
  },
  'campaign-scatter': {
    name: 'Campaign Spend vs. Attributed Revenue',
    sql: `
SELECT
  ca.CampaignName,
  ch.ChannelName AS Channel,
  ca.CampaignType,
  ${RESULTS_SQL}
GROUP BY ca.CampaignID, ca.CampaignName, ch.ChannelName, ca.CampaignType
ORDER BY AttributedRevenue DESC;`,
  },
  'channel-roas': {
    name: 'ROAS & Efficiency by Channel',
    sql: `
SELECT
  ch.ChannelName AS Channel,
  ${RESULTS_SQL}
GROUP BY ch.ChannelName
ORDER BY ROAS DESC;`,
  },
  'scorecard-kpis': {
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
  },
})
