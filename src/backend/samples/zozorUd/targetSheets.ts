/**
 * Holds the three worksheets of targets as plain data: a name, headers with widths, and rows of
 * cells. The figures depend on each other across sheets: the regional revenue targets of 345000,
 * 16500, 25000 and 4000 add up to 390500, the target of 'Q4 Booked Revenue'. Polarity tells which
 * side of the target is good, so a cancellation rate of 13.9 against 12 misses it under
 * 'lower_better'. Percentages are written as 58.5, not 0.585.
 */
interface TargetSheet {
  name: string
  /** Each column's header with its width in characters. */
  columns: Readonly<Record<string, number>>
  /**
   * Cells belong to columns by position: in the EMEA row the third value, 16500, falls under
   * TargetRevenue. The type checks neither the length nor the order of a row, so a new column
   * needs a value at the same place in each row.
   */
  rows: readonly (readonly (string | number)[])[]
}

/** Their regions and categories are those of the database, word for word, so that the three can be joined. */
export const TARGET_SHEETS: readonly TargetSheet[] = [
  {
    name: 'RegionalTargets',
    columns: { Region: 18, Quarter: 12, TargetRevenue: 16, TargetOrders: 14, RegionLead: 20 },
    rows: [
      ['North America', '2025-Q4', 345000, 105, 'Elena Vance'],
      ['EMEA', '2025-Q4', 16500, 10, 'Sofia Lindqvist'],
      ['APAC', '2025-Q4', 25000, 8, 'Kenji Takahashi'],
      ['LATAM', '2025-Q4', 4000, 3, 'Mateo Morales'],
    ],
  },
  {
    name: 'ProductTargets',
    columns: { Category: 18, Quarter: 12, TargetUnits: 14, MarginGoalPct: 15 },
    rows: [
      ['Analytics', '2025-Q4', 180, 58],
      ['Cloud Storage', '2025-Q4', 200, 57],
      ['Security', '2025-Q4', 275, 59],
      ['Developer Tools', '2025-Q4', 330, 58.5],
      ['Data Pipelines', '2025-Q4', 170, 57.5],
    ],
  },
  {
    name: 'ExecutiveScorecard',
    columns: {
      MetricName: 26,
      Perspective: 20,
      ActualValue: 14,
      TargetValue: 14,
      PriorValue: 14,
      Polarity: 16,
      Unit: 8,
      Owner: 18,
      Note: 38,
    },
    rows: [
      [
        'Q4 Booked Revenue',
        'Financial',
        397378,
        390500,
        322913,
        'higher_better',
        '$',
        'Elena Vance',
        'North America & APAC enterprise expansions closed early.',
      ],
      [
        'Blended Gross Margin',
        'Financial',
        58.3,
        58,
        58.3,
        'higher_better',
        '%',
        'Sofia Lindqvist',
        'All five categories hold their margin.',
      ],
      [
        'Net Logo Retention',
        'Customer',
        96.8,
        95,
        95.4,
        'higher_better',
        '%',
        'Liam OConnor',
        'Enterprise renewals pacing at 98.2%.',
      ],
      [
        'Order Cancellation Rate',
        'Operations',
        13.9,
        12,
        14.2,
        'lower_better',
        '%',
        'Hannah Brooks',
        'Improving vs prior quarter; targeting sub-12%.',
      ],
      [
        'Avg Fulfillment Cycle',
        'Operations',
        3.5,
        3.6,
        3.5,
        'lower_better',
        'days',
        'Kenji Takahashi',
        'Steady through the busiest quarter.',
      ],
    ],
  },
]
