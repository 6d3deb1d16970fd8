/*
 * Describes a two-sheet spreadsheet model that estimates what better OEE and less scrap would
 * bring each region. The data sheet takes plant rows from the database and applies the input cells
 * of the model sheet to them. The model sheet then gathers those results by region, and its
 * summary reads the total row. Formulas mix names in braces with fixed column letters, so the
 * order of inputs and columns is part of the logic.
 */
import { averaged, currency, decimal, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import { LAST_YEAR_START } from '@/backend/samples/kit/days'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import { MFG_SLUG } from '@/backend/samples/packs/slugs'

/**
 * Spread into money columns on both sheets so that they are formatted and totalled alike.
 */
const money = summed(currency())
const units = summed(INTEGER)

/**
 * The inputs occupy B2 to B5 in the order listed, so inserting one shifts what the formulas read.
 * Operating days are divided by 260, so the default leaves last year's output unchanged. With
 * 10,000 units, a 3.5% lift gives 350 units, worth 14,700 at a margin of 42; a 410,000 scrap
 * budget cut by 22% saves 90,200. A region without plants shows an average of 0 through IFERROR.
 * Data formulas quote the model sheet by name, so renaming it means changing them too.
 */
export const workbook: ModelWorkbook = {
  id: itemIdsOf(MFG_SLUG).worksheet('oee-scrap-model'),
  name: 'Plant OEE & Scrap Reduction Model',
  description:
    'Interactive 2-sheet manufacturing economics model bound to ForgeWorks Plants with editable OEE lift and scrap-cost reduction levers.',
  model: {
    id: 'sheet-oee-scrap-model',
    name: 'OEE & Scrap Model',
    colWidths: [215, 118, 245, 138, 170, 158, 162, 126],
    inputs: {
      headings: ['OEE & Scrap Reduction Assumptions', 'Input', 'Edit Column B to model plant initiatives'],
      rows: [
        ['Target OEE Lift %', 0.035, percent(1), 'Planned continuous-improvement OEE gain'],
        ['Scrap Cost Reduction %', 0.22, percent(1), 'Target defect & scrap elimination rate'],
        ['Operating Days / Year', 260, INTEGER, 'Standard weekday 3-shift schedule'],
        ['Unit Contribution Margin $', 42, currency(), 'Incremental gross margin per additional unit'],
      ],
    },
    summary: {
      headings: ['Annual Financial Impact', 'Projected'],
      rows: [
        ['Incremental Units Output', '=E{total}', INTEGER],
        ['Annual Scrap Savings', '=F{total}', currency()],
        ['Total Annual EBIT Lift', '=G{total}', currency()],
      ],
    },
    table: {
      keyHeading: 'Region',
      keys: ['North America', 'EMEA', 'APAC', 'LATAM'],
      totalLabel: 'Global Total',
      columns: {
        Plants: { formula: '=COUNTIF({Region}, A{r})', ...units },
        'Annual Output': { formula: '=SUMIF({Region}, A{r}, {Annual Output})', ...units },
        'Avg Target OEE %': {
          formula: '=IFERROR(AVERAGEIF({Region}, A{r}, {TargetOeePct}), 0)',
          ...averaged(decimal(1)),
        },
        'OEE Lift Units': { formula: '=SUMIF({Region}, A{r}, {OEE Lift Units})', ...units },
        'Scrap Savings $': { formula: '=SUMIF({Region}, A{r}, {Projected Scrap Savings})', ...money },
        'Total EBIT Lift $': { formula: '=F{r}+E{r}*$B$5', ...money },
        'Program Priority': { formula: '=IF(F{r}>=40000, "High Impact", "Standard")', total: 'Target FY26' },
      },
    },
  },
  data: {
    id: 'sheet-plants-capacity',
    name: 'Plants Capacity',
    colWidths: [84, 102, 210, 130, 124, 152, 118, 146, 140, 162, 132],
    tableName: 'Plants',
    sourceColumns: {
      PlantID: { sqlType: 'INTEGER', format: INTEGER },
      PlantCode: { sqlType: 'TEXT', total: '=COUNTA({above})&" Plants"' },
      PlantName: { sqlType: 'TEXT' },
      Country: { sqlType: 'TEXT' },
      Region: { sqlType: 'TEXT' },
      UnitsLastYear: {
        sql: `SELECT SUM(UnitsProduced) FROM ProductionRuns INNER JOIN ProductionLines USING (LineID)
WHERE PlantID = Plants.PlantID AND RunDate >= '${LAST_YEAR_START}'`,
        sqlType: 'INTEGER',
        ...units,
      },
      TargetOeePct: { sqlType: 'REAL', ...averaged(decimal(1)) },
      AnnualScrapBudget: { sqlType: 'REAL', ...money },
    },
    formulaColumns: {
      'Annual Output': { formula: "=ROUND(F{r}*'OEE & Scrap Model'!$B$4/260, 0)", ...units },
      'Projected Scrap Savings': { formula: "=H{r}*'OEE & Scrap Model'!$B$3", ...money },
      'OEE Lift Units': { formula: "=ROUND(I{r}*'OEE & Scrap Model'!$B$2, 0)", ...units },
    },
  },
}
