/*
 * Holds the limits of federation sessions and fits row budgets to them.
 */
import { clamp } from '@/shared/clamp'

export const FEDERATION_DEFAULTS = {
  DEFAULT_ROW_BUDGET: 50_000,
  MAX_ROW_BUDGET: 250_000,
  MAX_SESSIONS: 4,
  MAX_SOURCES_PER_SESSION: 12,
} as const

/**
 * NaN and infinity give the default; 0 becomes 1.
 */
export const clampRowBudget = (requested: number | undefined): number =>
  requested !== undefined && Number.isFinite(requested)
    ? clamp(Math.floor(requested), 1, FEDERATION_DEFAULTS.MAX_ROW_BUDGET)
    : FEDERATION_DEFAULTS.DEFAULT_ROW_BUDGET
