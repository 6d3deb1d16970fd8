/*
 * Defines a two-sheet forecast workbook. The data sheet loads one row per hotel with its booked
 * nights and revenue since LAST_YEAR_START, and the model sheet sums those by region and applies
 * the assumptions in column B. Formulas refer to columns by letter as well as by name, so
 * reordering columns or input rows breaks them.
 */
import { averaged, currency, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import { LAST_YEAR_START } from '@/backend/samples/kit/days'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import { HOSP_SLUG } from '@/backend/samples/packs/slugs'
import { RATE_BY_REGION } from './properties'

const STATUS = '=IF(F{r}>=$B$5, "On Target", "Optimize")'
/**
 * On the data sheet H is RoomRevenue and J is Available Nights. Used for the total row as well, it
 * divides the summed columns instead of averaging the hotels' ratios.
 */
const REVPAR = '=IFERROR(H{r}/J{r}, 0)'
const DAILY_RATE = '=IFERROR(H{r}/G{r}, 0)'

/**
 * The tail of a correlated subquery: it refers to the Properties row being read, so it works only
 * inside a query over that table. Each caller puts its own SELECT SUM in front.
 */
const LAST_YEAR = `FROM Bookings
WHERE PropertyID = Properties.PropertyID AND BookingStatus <> 'Cancelled' AND CheckInDate >= '${LAST_YEAR_START}'`

/**
 * Available Nights is worked back from bookings, not from the room count: 70 booked nights at a
 * 0.7 target give 100. In the model, a region with 1,000 available nights, 700 booked and 350,000
 * in revenue has an ADR of 500 * 1.06 = 530 and an occupancy of 0.7 + 0.04 = 0.74, so its RevPAR
 * is 392.20 and its status Optimize against 450. Occupancy is capped at 0.95, and a region without
 * nights falls back to 0 before the gain is added. Total-row RevPAR is total revenue over total
 * nights, so large regions count for more.
 */
export const workbook: ModelWorkbook = {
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
        ['Target RevPAR ($)', 450, currency(), 'Portfolio RevPAR goal per available room'],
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
      columns: {
        Properties: { formula: '=COUNTIF({Region}, A{r})', ...summed(INTEGER) },
        'Available Nights': { formula: '=SUMIF({Region}, A{r}, {Available Nights})', ...summed(INTEGER) },
        'Forecast ADR': {
          formula:
            '=IFERROR(SUMIF({Region}, A{r}, {RoomRevenue})/SUMIF({Region}, A{r}, {RoomNights}), 0)*(1+$B$2)',
          format: currency(),
          total: '=IFERROR(F{r}/E{r}, 0)',
        },
        'Forecast Occ %': {
          formula: '=MIN(0.95, IFERROR(SUMIF({Region}, A{r}, {RoomNights})/C{r}, 0)+$B$3)',
          format: percent(1),
          total: '=MIN(0.95, IFERROR(SUM({RoomNights})/C{r}, 0)+$B$3)',
        },
        'Forecast RevPAR': { formula: '=D{r}*E{r}', format: currency(), total: '=IFERROR(G{r}/C{r}, 0)' },
        'Forecast Annual Rev': { formula: '=C{r}*F{r}', ...summed(currency()) },
        'Net Rev (Post-OTA)': { formula: '=G{r}*(1-$B$4*0.35)', ...summed(currency()) },
        'Goal Status': { formula: STATUS, total: STATUS },
      },
    },
  },
  data: {
    id: 'sheet-properties-data',
    name: 'Properties Data',
    colWidths: [92, 112, 232, 126, 132, 108, 112, 144, 134, 146, 158],
    tableName: 'Properties',
    sourceColumns: {
      PropertyID: { sqlType: 'INTEGER', format: INTEGER },
      PropertyCode: { sqlType: 'TEXT', total: '=COUNTA({above})&" Hotels"' },
      PropertyName: { sqlType: 'TEXT' },
      Region: { sqlType: 'TEXT' },
      PropertyStyle: { sqlType: 'TEXT' },
      TargetOccupancyPct: { sqlType: 'REAL', ...averaged(percent(1)) },
      RoomNights: { sql: `SELECT SUM(Nights) ${LAST_YEAR}`, sqlType: 'INTEGER', ...summed(INTEGER) },
      RoomRevenue: {
        sql: `SELECT SUM(RoomRevenue) ${LAST_YEAR}`,
        sqlType: 'REAL',
        ...summed(currency()),
      },
    },
    formulaColumns: {
      'Avg Daily Rate': { formula: DAILY_RATE, format: currency(), total: DAILY_RATE },
      'Available Nights': { formula: '=ROUND(G{r}/F{r}, 0)', ...summed(INTEGER) },
      'Baseline RevPAR': { formula: REVPAR, format: currency(), total: REVPAR },
    },
  },
}
