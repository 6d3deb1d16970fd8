/*
 * Holds the fixed channels, whose order matters because campaigns take them in turn by position,
 * and whose figures steer the generated costs, revenue and ad set weights.
 */
import { tableOf } from '@/backend/samples/kit/rows'

export const MARKETING_CHANNELS = tableOf(
  ['ChannelID', 'ChannelName', 'ChannelGroup', 'TargetROAS', 'AvgCPC', 'BaseWeight'],
  [
    [1, 'Paid Search', 'Paid', 4.8, 2.45, 30],
    [2, 'Paid Social', 'Paid', 3.6, 1.35, 25],
    [3, 'LinkedIn ABM', 'Paid', 4.2, 6.8, 15],
    [4, 'Programmatic Display', 'Paid', 2.4, 0.92, 12],
    [5, 'Affiliate Partners', 'Partner', 5.5, 1.15, 10],
    [6, 'Lifecycle Email', 'Owned', 6.4, 0.35, 8],
  ],
)
