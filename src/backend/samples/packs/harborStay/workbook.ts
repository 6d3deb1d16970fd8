import { itemIdsOf } from '@/backend/samples/generatedPack'
import {
  AVERAGE,
  currency,
  INTEGER,
  type ModelWorkbook,
  percent,
  SUM,
} from '@/backend/samples/kit/modelWorkbook'
import { HOSP_SLUG } from '@/backend/samples/packs/slugs'
import { HARBOR_PROPERTIES, RATE_BY_REGION } from './properties'

const STATUS = '=IF(F{r}>=$B$5, "On Target", "Optimize")'

export const HOSPITALITY_WORKBOOK: ModelWorkbook = {
  id: itemIdsOf(HOSP_SLUG).worksheet('revpar'),
  name: 'Hotel RevPAR & Seasonal Occupancy Forecast',
  description:
    'Interactive 2-sheet hotel RevPAR & occupancy scenario planner bound to HarborStay Properties.',
  model: {
    id: 'sheet-revpar-forecast',
    name: 'RevPAR Forecast',
    colWidths: [204, 112, 230, 132, 184, 148, 168, 168, 116],
    inputs: {
      headings: ['Seasonal Forecast Assumptions', 'Input', 'Edit Column B to model RevPAR scenarios'],
      rows: [
        ['Peak ADR Uplift %', 0.06, percent(1), 'Planned dynamic pricing lift on ADR'],
        ['Occupancy Gain (pts)', 0.04, percent(1), 'Targeted seasonal occupancy improvement'],
        ['OTA Commission %', 0.15, percent(1), 'Blended third-party OTA fee rate'],
        ['Target RevPAR ($)', 215, currency(), 'Portfolio RevPAR goal per available room'],
      ],
    },
    summary: {
      headings: ['Portfolio Forecast Summary', 'Projected'],
      rows: [
        ['Projected Annual Revenue', '=G{total}', currency()],
        ['Net Revenue After OTA Fees', '=H{total}', currency()],
        ['Blended Portfolio RevPAR', '=F{total}', currency()],
      ],
    },
    table: {
      keyHeading: 'Region',
      keys: Object.keys(RATE_BY_REGION),
      totalLabel: 'Portfolio Total / Blended',
      columns: [
        { heading: 'Properties', formula: '=COUNTIF({Region}, A{r})', format: INTEGER, total: SUM },
        {
          heading: 'Total Rooms',
          formula: '=SUMIF({Region}, A{r}, {RoomCount})',
          format: INTEGER,
          total: SUM,
        },
        {
          heading: 'Forecast ADR',
          formula: '=IFERROR(AVERAGEIF({Region}, A{r}, {BaseAdr}), 0)*(1+$B$2)',
          format: currency(),
          total: AVERAGE,
        },
        {
          heading: 'Forecast Occ %',
          formula: '=MIN(0.95, IFERROR(AVERAGEIF({Region}, A{r}, {TargetOccupancyPct}), 0)+$B$3)',
          format: percent(1),
          total: AVERAGE,
        },
        {
          heading: 'Forecast RevPAR',
          formula: '=D{r}*E{r}',
          format: currency(),
          total: '=IFERROR(G{r}/(C{r}*365), 0)',
        },
        { heading: 'Forecast Annual Rev', formula: '=C{r}*365*F{r}', format: currency(), total: SUM },
        { heading: 'Net Rev (Post-OTA)', formula: '=G{r}*(1-$B$4*0.35)', format: currency(), total: SUM },
        { heading: 'Goal Status', formula: STATUS, total: STATUS },
      ],
    },
  },
  data: {
    id: 'sheet-properties-data',
    name: 'Properties Data',
    colWidths: [92, 112, 232, 126, 132, 108, 112, 144, 134, 146, 158],
    tableName: 'Properties',
    sourceColumns: [
      { name: 'PropertyID', sqlType: 'INTEGER', format: INTEGER },
      { name: 'PropertyCode', sqlType: 'TEXT', total: '=COUNTA({above})&" Hotels"' },
      { name: 'PropertyName', sqlType: 'TEXT' },
      { name: 'Region', sqlType: 'TEXT' },
      { name: 'PropertyStyle', sqlType: 'TEXT' },
      { name: 'RoomCount', sqlType: 'INTEGER', format: INTEGER, total: SUM },
      { name: 'BaseAdr', sqlType: 'REAL', format: currency(), total: AVERAGE },
      { name: 'TargetOccupancyPct', sqlType: 'REAL', format: percent(1), total: AVERAGE },
    ],
    formulaColumns: [
      { heading: 'Baseline RevPAR', formula: '=G{r}*H{r}', format: currency(), total: AVERAGE },
      { heading: 'Annual Room Nights', formula: '=ROUND(F{r}*365*H{r}, 0)', format: INTEGER, total: SUM },
      { heading: 'Annual Room Revenue', formula: '=G{r}*J{r}', format: currency(), total: SUM },
    ],
    fallbackRows: HARBOR_PROPERTIES,
  },
}
