/*
 * Describes a two-sheet planner that splits a quarterly media budget over the channels and
 * projects clicks, revenue and ROAS. The benchmark sheet supplies channel figures from the
 * database, and the model sheet looks them up by channel name. Assumptions feed the channel rows,
 * whose totals feed the summary. Formulas name cells by letter and row, so moving a column or an
 * input means rewriting them.
 */
import { averaged, currency, decimal, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import { MKTG_SLUG } from '@/backend/samples/packs/slugs'

/**
 * Inputs fill B2 to B5 below their heading: budget, CPC inflation, lift and target ROAS. With a
 * budget of 500,000, a channel with a 20% share gets 100,000; a CPC of 2.00 rises to 2.12 and buys
 * 47,170 clicks; a target ROAS of 4 becomes 4.32, hence revenue of 432,000 and "Scale Up". Total
 * CPC and ROAS divide the totals, so they are weighted by spend, not plain means. LastQuarterSpend
 * uses a literal date range, inclusive at both ends.
 */
export const workbook: ModelWorkbook = {
  id: itemIdsOf(MKTG_SLUG).worksheet('roas-planner'),
  name: 'Campaign ROAS & Media Mix Planner',
  description:
    '2-sheet interactive media budget & ROAS optimization workbook bound to AttributionHub Channels.',
  model: {
    id: 'sheet-media-mix-planner',
    name: 'Media Mix Planner',
    colWidths: [196, 124, 248, 132, 184, 148, 162, 118],
    inputs: {
      headings: ['Media Mix Assumptions', 'Input', 'Edit Column B to rebalance quarterly media mix'],
      rows: [
        [
          'Quarterly Media Budget',
          '=ROUND(SUM({LastQuarterSpend}), -3)',
          currency(),
          'What the last quarter spent, rounded to thousands',
        ],
        ['Expected CPC Inflation %', 0.06, percent(1), 'Seasonal auction CPC inflation factor'],
        ['Creative Lift %', 0.08, percent(1), 'Projected ROAS uplift from new video & landing tests'],
        ['Target Blended ROAS', 4, decimal(2), 'Minimum blended return on ad spend goal'],
      ],
    },
    summary: {
      headings: ['Quarterly Media Plan Summary', 'Projected'],
      rows: [
        ['Allocated Budget', '=C{total}', currency()],
        ['Projected Attributed Rev', '=G{total}', currency()],
        ['Blended Portfolio ROAS', '=F{total}', decimal(2)],
      ],
    },
    table: {
      keyHeading: 'Channel',
      // These names fill column A and are what SUMIF matches, so they must equal the ChannelName
      // cells. Without the fallback, a null name would turn into the text "null".
      keys: (channels) => channels.map(({ ChannelName }) => String(ChannelName ?? '')),
      totalLabel: 'Total / Blended',
      columns: {
        'Budget Share %': {
          formula: '=IFERROR(SUMIF({ChannelName}, A{r}, {LastQuarterSpend})/SUM({LastQuarterSpend}), 0)',
          ...summed({ ...percent(1), fillToken: 'amber' }),
        },
        'Allocated Spend': { formula: '=$B$2*B{r}', ...summed(currency()) },
        'Adjusted CPC': {
          formula: '=SUMIF({ChannelName}, A{r}, {AvgCPC})*(1+$B$3)',
          format: currency(),
          total: '=IFERROR(C{r}/E{r}, 0)',
        },
        'Projected Clicks': { formula: '=IFERROR(ROUND(C{r}/D{r}, 0), 0)', ...summed(INTEGER) },
        'Projected ROAS': {
          formula: '=SUMIF({ChannelName}, A{r}, {TargetROAS})*(1+$B$4)',
          format: decimal(2),
          total: '=IFERROR(G{r}/C{r}, 0)',
        },
        'Projected Revenue': { formula: '=C{r}*F{r}', ...summed(currency()) },
        Status: {
          formula: '=IF(F{r}>=$B$5, "Scale Up", "Optimize")',
          total: '=IF(F{r}>=$B$5, "On Target", "Rebalance")',
        },
      },
    },
  },
  data: {
    id: 'sheet-channel-benchmarks',
    name: 'Channel Benchmarks',
    colWidths: [96, 184, 120, 118, 112, 152, 138, 152, 124],
    tableName: 'Channels',
    sourceColumns: {
      ChannelID: { sqlType: 'INTEGER', format: INTEGER, total: 'Summary' },
      ChannelName: { sqlType: 'TEXT', total: '=COUNTA({above})&" Channels"' },
      ChannelGroup: { sqlType: 'TEXT' },
      TargetROAS: { sqlType: 'REAL', ...averaged(decimal(2)) },
      AvgCPC: { sqlType: 'REAL', ...averaged(currency()) },
      LastQuarterSpend: {
        sql: `SELECT SUM(Spend) FROM DailyPerformance INNER JOIN Campaigns USING (CampaignID)
WHERE ChannelID = Channels.ChannelID AND PerfDate BETWEEN '2026-07-01' AND '2026-09-30'`,
        sqlType: 'REAL',
        ...summed(currency()),
      },
    },
    formulaColumns: {
      'Clicks per $10k': { formula: '=IFERROR(ROUND(10000/E{r}, 0), 0)', ...averaged(INTEGER) },
      'Revenue per $10k': { formula: '=10000*D{r}', ...averaged(currency()) },
      'Efficiency Tier': { formula: '=IF(D{r}>=4.5, "Top Tier", IF(D{r}>=3.5, "Core", "Scale Test"))' },
    },
  },
}
