import type { BackgroundStyle, BackgroundTint } from '@/shared/appearance/background'

/** A photo behind the exported content: `balanced` and sharp unless it says otherwise. */
export interface ExportBackground extends Partial<Omit<BackgroundStyle, 'tint'>> {
  dataUrl: string
  tint?: BackgroundTint | 'none'
  isDark?: boolean
}
