/*
 * Looks up an icon variant's file name in a fixed table and builds the path of its SVG under
 * `icons`, checking the disk on each call.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { AppIconVariant } from '@/shared/app/iconVariant'

const BASE_NAMES: Record<AppIconVariant, string> = {
  default: 'icon',
  'aurelin-gold': 'icon-aurelin-gold',
  'aurelin-noir': 'icon-aurelin-noir',
}

/** The icon's file, or null when it is missing. */
export const resolveIconVariantPath = (assetsFolder: string, variant: AppIconVariant): string | null => {
  const path = join(assetsFolder, 'icons', `${BASE_NAMES[variant]}.svg`)
  return existsSync(path) ? path : null
}
