import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { BrandKitStore } from './brandKitStore'

export const registerBrandKitHandlers = (
  requests: RequestTable,
  desktop: Pick<Desktop, 'pickFiles'>,
  store: BrandKitStore,
): void =>
  requests.handle('brandKit', {
    list: () => store.listProfiles(),
    save: (input) => store.saveProfile(input),
    delete: (id) => ({ ok: store.deleteProfile(id) }),
    pickLogo: async () => {
      try {
        const paths = await desktop.pickFiles({
          title: 'Choose Brand Logo',
          filters: [{ name: 'Brand Logos (*.png, *.webp, *.svg)', extensions: ['png', 'webp', 'svg'] }],
        })
        return paths?.[0]
          ? { ok: true, ...(await store.importLogoFromPath(paths[0])) }
          : { ok: false, canceled: true }
      } catch (error) {
        return { ok: false, error: extractErrorMessage(error) }
      }
    },
    readLogoDataUrl: (assetId) => {
      const logo = store.readLogoDataUrl(assetId)
      return logo ? { ok: true, ...logo } : { ok: false, error: 'Brand logo not found.' }
    },
  })
