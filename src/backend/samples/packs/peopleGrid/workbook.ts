/*
 * Describes a two-sheet payroll planner: a data sheet filled from the Departments table, and a
 * model sheet whose formulas start from it. Budgets and headcount targets flow from the data sheet
 * into the model, where four editable inputs turn them into planned heads and payroll. The totals
 * feed a small summary, and the HR scorecard reads its fully-loaded figure from cell F4. Formulas
 * address columns by letter, so inserting or reordering columns means rewriting them.
 */
import { currency, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import { HR_SLUG } from '@/backend/samples/packs/slugs'

/**
 * Also serves as the total row's formula, which makes that total an overall cost per head instead
 * of a sum of the departments' ratios. IFERROR yields 0 where no heads are planned.
 */
const COST_PER_HEAD = '=IFERROR(G{r}/D{r}, 0)'
/**
 * Same pattern for the data sheet, where D is the annual budget and E the headcount target:
 * 28,500,000 over 175 heads gives about 162,857.
 */
const BUDGET_PER_HEAD = '=IFERROR(D{r}/E{r}, 0)'

const money = summed(currency(0))
const heads = summed(INTEGER)

/** The planner's rows follow the departments by their place. */
const ofDepartment = (column: string) => (_name: string, index: number) =>
  `='Department Budgets'!${column}${index + 2}`

/**
 * The inputs stand in B2 to B5 in the order of their rows: merit, promotion, benefits load,
 * growth. Engineering shows the chain: 175 target heads grow by 8% to 189; merit and promotion add
 * 5.5% of 28,500,000, or 1,567,500; growth lifts the base to 32,472,900; and the 22% load makes
 * 39,616,938, above the 15,000,000 that marks Core Scale. Reordering the inputs would silently
 * feed the wrong rate into these formulas.
 */
export const workbook: ModelWorkbook = {
  id: itemIdsOf(HR_SLUG).worksheet('payroll-planner'),
  name: 'Headcount & Payroll Budget Planner',
  description:
    'Interactive 2-sheet workforce budget planner linked to PeopleGrid Departments with editable merit, promotion, benefits load, and hiring growth inputs.',
  model: {
    id: 'sheet-payroll-planner',
    name: 'Payroll Budget Planner',
    colWidths: [205, 142, 245, 126, 158, 162, 162, 140, 118],
    inputs: {
      headings: ['Annual Workforce Plan Inputs', 'Input', 'Edit Column B to simulate FY payroll budget'],
      rows: [
        ['Merit Increase Pool %', 0.04, percent(1), 'Annual performance merit adjustment'],
        ['Promotion Pool %', 0.015, percent(1), 'Mid-year & annual level promotions'],
        ['Benefits & Tax Load %', 0.22, percent(1), 'Healthcare, 401(k) match & employer payroll taxes'],
        ['Planned Headcount Growth %', 0.08, percent(1), 'Net new requisitions across next fiscal year'],
      ],
    },
    summary: {
      headings: ['FY Payroll Budget Summary', 'Projected'],
      rows: [
        ['Planned Total Headcount', '=D{total}', INTEGER],
        ['Base Payroll + Merit ($)', '=F{total}', currency(0)],
        ['Fully-Loaded Payroll ($)', '=G{total}', currency(0)],
        ['Avg Fully-Loaded Cost / Head', '=IFERROR(G{total}/D{total}, 0)', currency(0)],
      ],
    },
    table: {
      keyHeading: 'Department',
      // Keeps the rows exactly in the order they arrive. The linked columns find a department by
      // its position, so sorting or filtering here would put names beside another department's
      // budget.
      keys: (rows) => rows.map(({ DepartmentName }) => String(DepartmentName)),
      totalLabel: 'Total Company',
      columns: {
        'Current Budget': { formula: ofDepartment('D'), ...money },
        'Target Heads': { formula: ofDepartment('E'), ...heads },
        'Planned Heads': { formula: '=ROUND(C{r}*(1+$B$5), 0)', ...heads },
        'Merit & Promo ($)': { formula: '=B{r}*($B$2+$B$3)', ...money },
        'Projected Base ($)': { formula: '=(B{r}+E{r})*(1+$B$5)', ...money },
        'Fully-Loaded ($)': { formula: '=F{r}*(1+$B$4)', ...money },
        'Cost / Head ($)': { formula: COST_PER_HEAD, format: currency(0), total: COST_PER_HEAD },
        'Budget Tier': { formula: '=IF(G{r}>=15000000, "Core Scale", "Standard")', total: 'All Depts' },
      },
    },
  },
  data: {
    id: 'sheet-department-budgets',
    name: 'Department Budgets',
    colWidths: [112, 180, 116, 152, 142, 142, 132],
    tableName: 'Departments',
    sourceColumns: {
      DepartmentID: { sqlType: 'INTEGER', format: INTEGER },
      DepartmentName: { sqlType: 'TEXT', total: '=COUNTA({above})&" Depts"' },
      CostCenter: { sqlType: 'TEXT' },
      AnnualBudget: { sqlType: 'REAL', ...money },
      HeadcountTarget: { sqlType: 'INTEGER', ...heads },
    },
    formulaColumns: {
      'Budget / Head': { formula: BUDGET_PER_HEAD, format: currency(0), total: BUDGET_PER_HEAD },

      // biome-ignore lint/suspicious/noTemplateCurlyInString: the dollar makes the row absolute
      'Budget Share %': { formula: '=IFERROR(D{r}/$D${total}, 0)', ...summed(percent(1)) },
    },
  },
}
