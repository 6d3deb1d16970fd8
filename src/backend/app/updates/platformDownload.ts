/*
 * Chooses one download link and its label by platform and processor, and falls back to a download
 * page when no installer fits.
 */
import type { UpdateDownloads } from './updateManifest'
import { DOWNLOAD_PAGE_URL } from './updateSite'

/** The installer for this machine, or else a page with all of them. */
export const resolvePlatformDownload = (
  { macArm64, macX64, winX64, downloadPage }: UpdateDownloads,
  platform: string,
  arch: string,
): { url: string; label: string } => {
  if (platform === 'darwin' && arch === 'arm64' && macArm64) {
    return { url: macArm64, label: 'Download for Apple Silicon (.dmg)' }
  }
  if (platform === 'darwin' && macX64) return { url: macX64, label: 'Download for Intel Mac (.dmg)' }
  if (platform === 'win32' && winX64) return { url: winX64, label: 'Download for Windows (.exe)' }
  // A manifest without a page of its own leads to the built-in address.
  return { url: downloadPage ?? DOWNLOAD_PAGE_URL, label: 'Open Download Page' }
}
