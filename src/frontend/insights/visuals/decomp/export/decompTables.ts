/*
 * Turns a decomposition tree into two tables: a short summary with formatted texts, and a flat
 * dataset with raw numbers for every card. Both begin with a line for the root and then go through
 * the levels in order. Where members don't add up, the share of the parent gives way to the change
 * against the parent, in the values and in the column name.
 */
import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import { computedTable, twoDecimals } from '@/shared/exports/computedTable'
import type { ExportSummaryTable, FlatExportDataset } from '@/shared/exports/insightExport'
import type { DecompTreeResult } from '@/shared/insights/engine/decomp/decompTree'
import { formatDecompNumber } from '@/shared/insights/engine/decomp/formatDecompNumber'
import { formatExportPercentage } from '@/shared/insights/numbers/formatExportNumber'

/** The active path, then all members of the last level. */
export const buildDecompSummaryTable = (tree: DecompTreeResult, title?: string): ExportSummaryTable => {
  const { root, levels, measureLabel, isNonAdditive } = tree
  // `position` counts the levels of the tree, so the numbering has no gaps even if a stored level
  // is not shown. In the last level every member passes the filter, active or not.
  const members = levels.flatMap(({ label, nodes }, position) =>
    nodes
      .filter(({ isActive }) => isActive || position === levels.length - 1)
      .map((node) => [
        `Level ${position + 1}`,
        label,
        node.label,
        formatDecompNumber(node.value, tree),
        formatExportPercentage(node.percentOfParent ?? node.vsParentDeltaPercent, isNonAdditive),
        formatExportPercentage(node.percentOfTotal),
      ]),
  )
  return {
    title: title || `${measureLabel} — Decomposition Breakdown`,
    headers: [
      'Level',
      'Dimension',
      'Member',
      measureLabel,
      isNonAdditive ? 'vs Parent' : '% of Parent',
      '% of Total',
    ],
    rows: [
      ['Root', 'Total', root.label, formatDecompNumber(root.value, tree), '100.0%', '100.0%'],
      ...members,
    ],
    leftOut: { rows: levels.flatMap(({ nodes }) => nodes).length - members.length, columns: 0 },
  }
}

/**
 * Where the measure goes among the columns, right after the four text columns. The lines below
 * place their value at the same index, so both must change together.
 */
const MEASURE_COLUMN = 4

/** Every card as a row. */
export const buildDecompFlatExportDataset = (tree: DecompTreeResult): FlatExportDataset => {
  const { root, levels, measureLabel, isNonAdditive } = tree
  const ours = [
    ...['Level', 'Dimension', 'Member', 'Active Path'].map((name) => ({ name, dataType: 'TEXT' })),
    { name: isNonAdditive ? 'vs Parent (%)' : '% of Parent', dataType: 'REAL' },
    { name: '% of Total', dataType: 'REAL' },
    { name: 'Records', dataType: 'INTEGER' },
    { name: 'Is Active', dataType: 'BOOLEAN' },
  ]
  // The user's label for the measure is changed if another column has that name already.
  const name = disambiguateColumnNames([...ours.map(({ name }) => name), measureLabel]).at(-1) ?? measureLabel
  // The label was put last in the list of names, so it is the one to be renamed and the fixed
  // names stay: a measure called "Records" becomes "Records_2".
  const columns = ours.toSpliced(MEASURE_COLUMN, 0, { name, dataType: 'REAL' })

  // The root has no parent: it counts as 100% of itself or, where members don't add up, as a
  // change of 0 with no share of the total.
  const rootShares = isNonAdditive ? [0, null] : [100, 100]
  const rootLine = [
    'Root',
    'Total',
    root.label,
    root.label,
    root.value,
    ...rootShares,
    root.recordCount,
    true,
  ]
  const lines = levels.flatMap(({ label, nodes }, position) => {
    // The cards of a level all hang under the active members of the levels before it, so they
    // share this start of their path.
    const above = [
      root.label,
      ...levels.slice(0, position).flatMap(({ activeNode }) => activeNode?.label ?? []),
    ]
    return nodes.map((node) => [
      `Level ${position + 1}`,
      label,
      node.label,
      [...above, node.label].join(' › '),
      node.value,
      twoDecimals(node.percentOfParent ?? node.vsParentDeltaPercent),
      twoDecimals(node.percentOfTotal),
      node.recordCount,
      node.isActive,
    ])
  })
  return computedTable(columns, [rootLine, ...lines])
}
