/*
 * Registers the `app` requests, by which the page learns about the program and acts on its window
 * and the system. Handlers that take a value check or convert it before it reaches the desktop.
 * They read `desktop.window` anew on each request, so they do not depend on one window staying
 * open. Failing to open an address or set an icon is answered with `ok: false`, not with a
 * rejected request.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { APP_BRANDING } from '@/shared/app/branding'
import { type AppIconVariant, isValidAppIconVariant } from '@/shared/app/iconVariant'
import { extractErrorMessage } from '@/shared/errorMessage'
import { validateExternalUrl } from './externalUrl'
import { checkForUpdates } from './updates/checkForUpdates'

const BASE_NAMES: Record<AppIconVariant, string> = {
  default: 'icon',
  'aurelin-gold': 'icon-aurelin-gold',
  'aurelin-noir': 'icon-aurelin-noir',
}

/** The icon's file, or null when it is missing. */
const resolveIconVariantPath = (assetsFolder: string, variant: AppIconVariant): string | null => {
  const path = join(assetsFolder, 'icons', `${BASE_NAMES[variant]}.svg`)
  return existsSync(path) ? path : null
}

const HEX_COLOR = /^#([0-9a-f]{6}|[0-9a-f]{8})$/i

export const registerCoreAppHandlers = (
  requests: RequestTable,
  desktop: Desktop,
  assetsFolder: string,
): void => {
  requests.handle('app', {
    getBranding: () => APP_BRANDING,

    getInfo: async () => ({
      platform: process.platform,
      arch: process.arch,
      shellVersion: desktop.version,
      runtimeVersion: process.versions.node,
      secretEncryptionAvailable: await desktop.encryption.isAvailable(),
    }),

    openExternal: async (url) => {
      try {
        // The normalised address is opened, not the raw text. A refusal by the check and a failure
        // to open both end in the catch, which passes the message on.
        await desktop.openExternal(validateExternalUrl(url))
        return { ok: true }
      } catch (error) {
        return { ok: false, error: extractErrorMessage(error) }
      }
    },

    setTitleBarOverlay: (symbolColor) => {
      if (typeof symbolColor === 'string' && HEX_COLOR.test(symbolColor)) {
        desktop.window?.setTitleBarColor(symbolColor)
      }
    },

    setIconVariant: async (variant) => {
      // The variant is checked first because it then serves as a key into `BASE_NAMES`.
      const path = isValidAppIconVariant(variant) ? resolveIconVariantPath(assetsFolder, variant) : null
      if (!path) return { ok: false }
      try {
        await desktop.window?.setIcon(path)
        return { ok: true }
      } catch {
        return { ok: false }
      }
    },

    setFullScreen: async (enabled) => ({
      fullScreen: (await desktop.window?.setFullScreen(Boolean(enabled))) ?? false,
    }),

    getFullScreen: () => ({ fullScreen: desktop.window?.isFullScreen ?? false }),

    // Passes no arguments on, so a request cannot set options such as the manifest's address.
    checkForUpdates: () => checkForUpdates(),
  })
}
