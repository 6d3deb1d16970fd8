interface TargetSheet {
  name: string
  /** Each column's header with its width in characters. */
  columns: Readonly<Record<string, number>>
  rows: readonly (readonly (string | number)[])[]
}

/** Their regions and categories are those of the database, word for word, so that the three can be joined. */
export const TARGET_SHEETS: readonly TargetSheet[] = [
  {
    name: 'RegionalTargets',
    columns: { Region: 18, Quarter: 12, TargetRevenue: 16, TargetOrders: 14, RegionLead: 20 },
    rows: [
      ['North America', '2025-Q4', 245000, 180, 'Elena Vance'],
      ['EMEA', '2025-Q4', 190000, 145, 'Sofia Lindqvist'],
      ['APAC', '2025-Q4', 165000, 125, 'Kenji Takahashi'],
      ['LATAM', '2025-Q4', 95000, 80, 'Mateo Morales'],
    ],
  },
  {
    name: 'ProductTargets',
    columns: { Category: 18, Quarter: 12, TargetUnits: 14, MarginGoalPct: 15 },
    rows: [
      ['Analytics', '2025-Q4', 420, 68.5],
      ['Cloud Storage', '2025-Q4', 610, 54],
      ['Security', '2025-Q4', 380, 72],
      ['Developer Tools', '2025-Q4', 520, 64.5],
      ['Data Pipelines', '2025-Q4', 310, 61],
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
        742000,
        695000,
        648000,
        'higher_better',
        '$',
        'Elena Vance',
        'North America & EMEA enterprise expansions closed early.',
      ],
      [
        'Blended Gross Margin',
        'Financial',
        66.4,
        64,
        63.1,
        'higher_better',
        '%',
        'Sofia Lindqvist',
        'Security & Analytics mix lifted margin 240 bps.',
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
        5.8,
        5,
        6.4,
        'lower_better',
        '%',
        'Hannah Brooks',
        'Improving vs prior quarter; targeting sub-5%.',
      ],
      [
        'Avg Fulfillment Cycle',
        'Operations',
        2.1,
        2.5,
        2.6,
        'lower_better',
        'days',
        'Kenji Takahashi',
        'Automated provisioning cut lead time by 19%.',
      ],
    ],
  },
]
