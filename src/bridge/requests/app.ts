/*
 * Declares the requests about the application itself and its window: branding, version details,
 * links, title bar, icon, full screen and updates.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { AppInfo } from '@/shared/app/appInfo'
import type { AppBranding } from '@/shared/app/branding'
import type { AppIconVariant } from '@/shared/app/iconVariant'
import type { UpdateCheckResult } from '@/shared/app/updateCheckResult'
import type { Outcome } from '@/shared/outcome'

/**
 * `setFullScreen` replies in the same shape as `getFullScreen`, so a caller can read the state
 * from either. `setTitleBarOverlay` returns nothing, and its reply then comes without a value.
 */
export const app = {
  getBranding: request<() => AppBranding>(IPC_CHANNELS.APP_GET_BRANDING, 0),
  getInfo: request<() => AppInfo>(IPC_CHANNELS.APP_GET_INFO, 0),
  openExternal: request<(url: string) => Outcome>(IPC_CHANNELS.APP_OPEN_EXTERNAL, 1),
  setTitleBarOverlay: request<(symbolColor: string) => void>(IPC_CHANNELS.APP_SET_TITLEBAR_OVERLAY, 1),
  setIconVariant: request<(variant: AppIconVariant) => { ok: boolean }>(IPC_CHANNELS.APP_SET_ICON_VARIANT, 1),
  setFullScreen: request<(enabled: boolean) => { fullScreen: boolean }>(IPC_CHANNELS.APP_SET_FULLSCREEN, 1),
  getFullScreen: request<() => { fullScreen: boolean }>(IPC_CHANNELS.APP_GET_FULLSCREEN, 0),
  checkForUpdates: request<() => UpdateCheckResult>(IPC_CHANNELS.APP_CHECK_FOR_UPDATES, 0),
}
