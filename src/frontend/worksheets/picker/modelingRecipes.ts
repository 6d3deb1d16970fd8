export interface ModelingRecipe {
  kind: 'recipe'
  id: string
  name: string
  description: string
  numberFormat: 'percent' | 'currency'
  /** `placeholder` stands in for an empty field; `defaultColHint` is looked for in the sheet's header. */
  args: { key: string; label: string; placeholder: string; defaultColHint?: string }[]
  exampleFormula: string
  /** It can give its result as a share instead of an amount. */
  offersPercent?: true
  /** From the texts of its fields, in their order. */
  buildFormula: (texts: readonly string[], asPercent: boolean) => string
}

const orDefault = (text: string | undefined, fallback: string): string => (text || fallback).trim()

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
    buildFormula: (texts) => {
      const oldVal = orDefault(texts[1], 'B2')
      return safeShare(orDefault(texts[0], 'C2'), oldVal, oldVal)
    },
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
    buildFormula: (texts) => {
      const revenue = orDefault(texts[0], 'E2')
      return safeShare(revenue, orDefault(texts[1], 'F2'), revenue)
    },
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
    buildFormula: (texts) => {
      const start = orDefault(texts[0], 'E2')
      const anchored = start.replace(/^\$?([A-Za-z]+)\$?(\d+)$/, '$$$1$$$2')
      return `=SUM(${anchored}:${orDefault(texts[1], start)})`
    },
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
    buildFormula: (texts, asPercent) => {
      const [actual, target] = [orDefault(texts[0], 'E2'), orDefault(texts[1], 'G2')]
      return asPercent ? safeShare(actual, target, target) : `=IFERROR(${actual}-${target}, 0)`
    },
  },
]

/** `query` is trimmed and in lower case. */
export const searchRecipes = (query: string): ModelingRecipe[] =>
  MODELING_RECIPES.filter(({ name, description, exampleFormula }) =>
    [name, description, exampleFormula].some((text) => text.toLowerCase().includes(query)),
  )
