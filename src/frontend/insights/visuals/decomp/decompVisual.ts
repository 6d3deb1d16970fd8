/*
 * Registers the decomposition tree as a visual, with its view and style panel behind dynamic
 * imports. Both `adapt` and the starter take config and measure from `buildStarterDecompConfig`,
 * then copy up to three explain-by fields and the measure into the encoding.
 */
import { GitFork } from 'lucide-react'
import { lazyPart } from '@/frontend/common/lazyPart'
import type { Visual } from '@/frontend/insights/visuals/visual'
import { DEFAULT_DECOMP_CONFIG } from '@/shared/insights/configs/normalizeDecompConfig'
import { asXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import { buildStarterDecompConfig } from '@/shared/insights/starters/buildStarterDecompConfig'

export const DECOMP_VISUAL: Visual = {
  label: 'Decomp',
  icon: GitFork,
  tone: 'amber',
  View: lazyPart(() => import('./DecompTreeVisual'), 'DecompTreeVisual'),
  Style: lazyPart(() => import('./DecompStyle'), 'DecompStyle'),
  styleHeading: 'Decomp Style',
  adapt: ({ encoding, decompConfig: existing }, { classifiedFields }) => {
    const { decompConfig, measureField } = buildStarterDecompConfig(classifiedFields, encoding, existing)
    const levels = decompConfig.explainByFields.slice(0, 3)
    // Measures already in the encoding win; the one from the starter config is only the fallback.
    const y = encoding.y.length > 0 ? encoding.y : [measureField]
    // Without explain-by fields the spread adds nothing, so the encoding keeps the levels it had.
    return { decompConfig, encoding: { ...encoding, y, ...(levels.length > 0 && asXLevels(levels)) } }
  },
  starter: {
    blankName: 'Untitled Decomp Tree',
    nameSuffix: 'Decomp',
    blank: () => ({ decompConfig: { ...DEFAULT_DECOMP_CONFIG } }),
    fromFirstRows: ({ encoding }, { classifiedFields }) => {
      const { decompConfig, measureField } = buildStarterDecompConfig(classifiedFields, encoding)
      const levels = asXLevels(decompConfig.explainByFields.slice(0, 3))
      return { decompConfig, encoding: { ...encoding, y: [measureField], ...levels } }
    },
  },
}
