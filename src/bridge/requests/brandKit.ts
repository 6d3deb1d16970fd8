/*
 * Declares the requests for brand profiles and their logos.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { BrandKitProfile, BrandKitProfileInput } from '@/shared/appearance/brandKit'
import type { BrandLogoDataUrlResult, BrandLogoPickResult } from '@/shared/appearance/brandLogo'

/**
 * A logo is read by its asset id, not by the id of a profile. `save` replies with the full
 * profile, which callers should use instead of the input they sent.
 */
export const brandKit = {
  list: request<() => BrandKitProfile[]>(IPC_CHANNELS.BRAND_KIT_LIST, 0),
  save: request<(input: BrandKitProfileInput) => BrandKitProfile>(IPC_CHANNELS.BRAND_KIT_SAVE, 1),
  delete: request<(id: string) => { ok: boolean }>(IPC_CHANNELS.BRAND_KIT_DELETE, 1),
  pickLogo: request<() => BrandLogoPickResult>(IPC_CHANNELS.BRAND_KIT_PICK_LOGO, 0),
  readLogoDataUrl: request<(assetId: string) => BrandLogoDataUrlResult>(
    IPC_CHANNELS.BRAND_KIT_READ_LOGO_DATA_URL,
    1,
  ),
}
