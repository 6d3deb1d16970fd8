/*
 * Connects the brand kit requests to the store and the file dialog. Errors while a logo is picked
 * or imported become a result with ok false, whereas an error thrown by save is not caught here.
 */
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { BrandKitStore } from './brandKitStore'

export const registerBrandKitHandlers = (
  requests: RequestTable,
  desktop: Pick<Desktop, 'pickFile'>,
  store: BrandKitStore,
): void =>
  requests.handle('brandKit', {
    list: () => store.listProfiles(),
    save: (input) => store.saveProfile(input),
    delete: (id) => ({ ok: store.deleteProfile(id) }),
    pickLogo: async () => {
      try {
        const path = await desktop.pickFile({
          title: 'Choose Brand Logo',
          filters: [{ name: 'Brand Logos (*.png, *.webp, *.svg)', extensions: ['png', 'webp', 'svg'] }],
        })
        // The await is needed inside the try: without it, a rejected import would not reach the
        // catch below.
        return path ? { ok: true, ...(await store.importLogoFromPath(path)) } : { ok: false, canceled: true }
      } catch (error) {
        return { ok: false, error: extractErrorMessage(error) }
      }
    },
    readLogoDataUrl: (assetId) => {
      const logo = store.readLogoDataUrl(assetId)
      return logo ? { ok: true, ...logo } : { ok: false, error: 'Brand logo not found.' }
    },
  })
