import type { Canceled, Failure } from '@/shared/outcome'
import type { BackgroundAsset } from './background'

export interface BackgroundRuntimeContext {
  /** Two capital letters, Great Britain being "UK"; null when the system names no country. */
  regionCode: string | null
}

export interface BackgroundUploadInput {
  name?: string
  /** May begin with the head of a data URL. */
  base64: string
}

export type BackgroundUploadResult = { ok: true; asset: BackgroundAsset } | Failure

export type BackgroundImportResult = BackgroundUploadResult | Canceled

export type BackgroundDataUrlResult = { ok: true; dataUrl: string } | Failure
