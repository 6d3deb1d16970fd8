/*
 * Holds a dashboard's own settings: its load animation and optional background.
 */
import type { BackgroundConfig } from '@/shared/appearance/background'

export interface DashboardConfig {
  animateOnLoad: boolean
  background?: BackgroundConfig
}
