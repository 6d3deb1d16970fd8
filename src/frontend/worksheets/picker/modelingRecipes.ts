/**
 * Offers ready-made formulas for common calculations, each of which turns the texts of its fields
 * into a complete formula with a leading equals sign. The texts go into the formula as they are,
 * apart from the running total, which anchors its start cell. Recipes are found by name,
 * description or example formula, and an empty query finds them all.
 */
export interface ModelingRecipe {
  kind: 'recipe'
  id: string
  name: string
  description: string
  numberFormat: 'percent' | 'currency'
  /** `placeholder` stands in for an empty field; `defaultColHint` is looked for in the sheet's header. */
  args: { key: string; label: string; placeholder: string; defaultColHint?: string }[]
  /**
   * What `buildFormula` returns when all fields are empty and no share is asked for. The two are
   * written separately, so a change to a default cell has to be made in both, and in the
   * placeholder.
   */
  exampleFormula: string
  /** It can give its result as a share instead of an amount. */
  offersPercent?: true
  /** From the texts of its fields, in their order; an empty field has none. */
  buildFormula: (texts: readonly (string | undefined)[], asPercent: boolean) => string
}

/**
 * The difference of `a` and `b` as a share of `whole`. IFERROR turns any error into 0, above all
 * the division by an empty or zero `whole`.
 */
const safeShare = (a: string, b: string, whole: string): string => `=IFERROR((${a}-${b})/${whole}, 0)`

export const MODELING_RECIPES: ModelingRecipe[] = [
  {
    kind: 'recipe',
    id: 'pct_change',
    name: '% Change',
    description: 'Percentage growth or decline from an old value to a new value (safe against zero).',
    numberFormat: 'percent',
    args: [
      { key: 'newVal', label: 'New Value', placeholder: 'C2' },
      { key: 'oldVal', label: 'Old Value', placeholder: 'B2' },
    ],
    exampleFormula: '=IFERROR((C2-B2)/B2, 0)',
    // The old value is both subtracted and divided by: 120 after 100 gives 0.2. The defaults apply
    // to undefined only, not to an empty string.
    buildFormula: ([newVal = 'C2', oldVal = 'B2']) => safeShare(newVal, oldVal, oldVal),
  },
  {
    kind: 'recipe',
    id: 'gross_margin_pct',
    name: 'Gross Margin %',
    description: 'Profit margin percentage from Revenue and Cost (safe against zero revenue).',
    numberFormat: 'percent',
    args: [
      { key: 'revenue', label: 'Revenue', placeholder: 'E2', defaultColHint: 'revenue' },
      { key: 'cost', label: 'Cost', placeholder: 'F2', defaultColHint: 'cost' },
    ],
    exampleFormula: '=IFERROR((E2-F2)/E2, 0)',
    // Revenue 200 and cost 150 give 0.25.
    buildFormula: ([revenue = 'E2', cost = 'F2']) => safeShare(revenue, cost, revenue),
  },
  {
    kind: 'recipe',
    id: 'running_total',
    name: 'Running Total',
    description: 'Cumulative sum anchored at the first row, ready to fill straight down.',
    numberFormat: 'currency',
    args: [
      { key: 'startCell', label: 'Start Cell (anchored)', placeholder: 'E2', defaultColHint: 'revenue' },
      { key: 'currentCell', label: 'Current Row Cell', placeholder: 'E2', defaultColHint: 'revenue' },
    ],
    exampleFormula: '=SUM($E$2:E2)',
    // The start gets both dollar signs, whether or not it had any, so filling down extends the
    // sum: =SUM($E$2:E2) becomes =SUM($E$2:E3) one row below. In the replacement, `$$` stands for
    // one dollar sign and `$1` for the column letters. Text that isn't a single cell address stays
    // as it is. Without a current cell, the start serves as both ends.
    buildFormula: ([start = 'E2', current = start]) =>
      `=SUM(${start.replace(/^\$?([A-Za-z]+)\$?(\d+)$/, '$$$1$$$2')}:${current})`,
  },
  {
    kind: 'recipe',
    id: 'variance_vs_target',
    name: 'Variance vs Target',
    description: 'Difference between Actual and Target (amount or % variance).',
    numberFormat: 'currency',
    args: [
      { key: 'actual', label: 'Actual', placeholder: 'E2', defaultColHint: 'actual' },
      { key: 'target', label: 'Target', placeholder: 'G2', defaultColHint: 'target' },
    ],
    exampleFormula: '=IFERROR(E2-G2, 0)',
    offersPercent: true,
    // Actual 90 against target 100 gives -10 as an amount and -0.1 as a share.
    buildFormula: ([actual = 'E2', target = 'G2'], asPercent) =>
      asPercent ? safeShare(actual, target, target) : `=IFERROR(${actual}-${target}, 0)`,
  },
]

/** `query` is trimmed and in lower case. */
export const searchRecipes = (query: string): ModelingRecipe[] =>
  MODELING_RECIPES.filter(({ name, description, exampleFormula }) =>
    [name, description, exampleFormula].some((text) => text.toLowerCase().includes(query)),
  )
