import { workbench } from '@/frontend/shell/workbench'
import { getCustomBackgroundUrl, toServedAddress } from '@/shared/appearance/backgroundAddress'
import type { BackgroundPreset } from '@/shared/appearance/backgroundPresets'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { readAsDataUrl } from './backgrounds/readAsDataUrl'
import { type BackgroundResolution, resolveEffectiveBackground } from './resolveBackground'
import { useThemeStore } from './themeStore'

const packaged = import.meta.glob<string>('../../../assets/{curated,holidays}/*.jpg', {
  eager: true,
  import: 'default',
})

const URL_BY_FILENAME = new Map(Object.entries(packaged).map(([path, url]) => [path.split('/').at(-1), url]))

export const getPresetBackgroundUrl = ({ filename }: Pick<BackgroundPreset, 'filename'>): string | null =>
  URL_BY_FILENAME.get(filename) ?? null

export const getServedBackgroundUrl = (assetId: string): string =>
  toServedAddress(getCustomBackgroundUrl(assetId))

/** An address that the page can load, in the mode that it has now. */
export const resolveBackgroundImageUrl = (resolution: BackgroundResolution): string | null => {
  if (!resolution.active) return null
  if (resolution.source === 'custom') return getServedBackgroundUrl(resolution.customAssetId)
  const { filename, darkFilename = filename } = resolution.preset
  const isDark = useThemeStore.getState().resolvedMode === 'dark'
  return getPresetBackgroundUrl({ filename: isDark ? darkFilename : filename })
}

/** The picture for an export to embed. Never fails: on null the export goes on without one. */
export const resolveBackgroundExportDataUrl = async (
  resolution: BackgroundResolution,
): Promise<string | null> => {
  try {
    if (resolution.source === 'custom') {
      const reply = await workbench.backgrounds.readDataUrl(resolution.customAssetId)
      return reply.ok ? reply.dataUrl : null
    }
    const url = resolveBackgroundImageUrl(resolution)
    const response = url === null ? null : await fetch(url)
    if (!response?.ok) return null
    return await readAsDataUrl(new Blob([await response.blob()], { type: 'image/jpeg' }))
  } catch {
    return null
  }
}

/** For the preview card of an insight or a dashboard. An image of the user's that is gone fails to load there. */
export const resolveTileBackgroundUrl = ({
  visualType,
  background,
  dashboardConfig,
}: Pick<InsightRecord, 'visualType' | 'background' | 'dashboardConfig'>): string | null =>
  resolveBackgroundImageUrl(
    resolveEffectiveBackground(
      visualType === 'dashboard'
        ? { scope: 'dashboard', config: dashboardConfig?.background ?? background }
        : { scope: 'insight', config: background },
    ),
  )
