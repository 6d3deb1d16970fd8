import { useEffect } from 'react'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'

/** The logo as a data URL, once it has arrived. */
export const useBrandLogo = (assetId: string | null): string | undefined => {
  useEffect(() => void useBrandKitStore.getState().ensureLogoDataUrl(assetId), [assetId])
  return useBrandKitStore((state) => (assetId ? state.logoDataUrls[assetId] : undefined))
}
