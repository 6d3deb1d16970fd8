/*
 * Lists the plans with their prices; mostExtraSeats caps the seats drawn on top of the included
 * ones and is not a Plans column.
 */
import { tableOf } from '@/backend/samples/kit/rows'

export const SAAS_PLANS = tableOf(
  ['PlanID', 'PlanName', 'BillingCycle', 'BaseMRR', 'SeatPrice', 'IncludedSeats', 'mostExtraSeats'],
  [
    [1, 'Starter', 'Monthly', 199, 18, 5, 18],
    [2, 'Growth', 'Monthly', 599, 24, 15, 18],
    [3, 'Scale', 'Annual', 1650, 32, 35, 45],
    [4, 'Enterprise', 'Annual', 4200, 45, 75, 120],
    [5, 'Enterprise+', 'Annual', 8500, 55, 150, 120],
  ],
)
