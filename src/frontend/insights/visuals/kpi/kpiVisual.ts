/*
 * Registers the key figure visual, with its view and style settings behind dynamic imports, so
 * this entry doesn't import them statically.
 */
import { Hash } from 'lucide-react'
import { lazyPart } from '@/frontend/common/lazyPart'
import type { Visual } from '@/frontend/insights/visuals/visual'

export const KPI_VISUAL: Visual = {
  label: 'KPI',
  icon: Hash,
  tone: 'mint',
  View: lazyPart(() => import('./KpiCardVisual'), 'KpiCardVisual'),
  Style: lazyPart(() => import('./KpiStyle'), 'KpiStyle'),
}
