import type { BackgroundIntensity, BackgroundTint } from '@/shared/appearance/background'

/** A photo behind the exported content. */
export interface ExportBackground {
  dataUrl: string
  /** Absent: `balanced`. */
  intensity?: BackgroundIntensity
  blur?: boolean
  isDark?: boolean
  /** Per cent; absent: fully opaque. */
  opacity?: number
  tint?: BackgroundTint | 'none'
}
