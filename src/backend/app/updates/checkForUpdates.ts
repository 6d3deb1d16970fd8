/*
 * Fetches a manifest, compares the version in it with the running one and picks the download that
 * suits this machine. The answer is a result object either way: a bad status, an unusable
 * manifest, a lost connection or a timeout ends in the catch block and comes back with ok false,
 * so a caller looks at ok instead of catching. The options let a caller replace the version, the
 * platform and fetch itself.
 */
import { APP_BRANDING } from '@/shared/app/branding'
import type { UpdateCheckResult } from '@/shared/app/updateCheckResult'
import { DOWNLOAD_PAGE_URL, UPDATE_MANIFEST_URL } from '@/shared/app/updateSite'
import { compareVersions } from './compareVersions'
import { parseUpdateManifest, type UpdateDownloads } from './updateManifest'

/** The installer for this machine, or else a page with all of them. */
const resolvePlatformDownload = (
  { macArm64, macX64, winX64, downloadPage }: UpdateDownloads,
  platform: string,
  arch: string,
): { url: string; label: string } => {
  // Has to come before the plain darwin case, which takes both kinds of Mac: an arm64 Mac gets the
  // Intel installer only when the manifest has no link for its own.
  if (platform === 'darwin' && arch === 'arm64' && macArm64) {
    return { url: macArm64, label: 'Download for Apple Silicon (.dmg)' }
  }
  if (platform === 'darwin' && macX64) return { url: macX64, label: 'Download for Intel Mac (.dmg)' }
  if (platform === 'win32' && winX64) return { url: winX64, label: 'Download for Windows (.exe)' }
  return { url: downloadPage ?? DOWNLOAD_PAGE_URL, label: 'Open Download Page' }
}

export interface UpdateCheckOptions {
  currentVersion?: string
  manifestUrl?: string
  platform?: string
  arch?: string
  fetchFn?: typeof fetch
  timeoutMs?: number
}

/** Asks the web site for the latest version. It runs only when the user wants to know, and sends nothing. */
export const checkForUpdates = async ({
  currentVersion = APP_BRANDING.version,
  manifestUrl = UPDATE_MANIFEST_URL,
  platform = process.platform,
  arch = process.arch,
  fetchFn = fetch,
  timeoutMs = 10_000,
}: UpdateCheckOptions = {}): Promise<UpdateCheckResult> => {
  const checkedAt = new Date().toISOString()
  // The clock starts here and covers the reading of the body as well as the request, since fetch
  // ties both to the signal.
  const signal = AbortSignal.timeout(timeoutMs)
  try {
    const headers = { Accept: 'application/json', 'Cache-Control': 'no-cache' }
    const response = await fetchFn(manifestUrl, { headers, signal })
    // Thrown without a cause, so describeFailure passes this message on as it is.
    if (!response.ok) throw new Error(`Update server returned HTTP ${response.status}.`)
    const { version, releaseDate, releaseNotes, downloads } = parseUpdateManifest(await response.json())
    const { url, label } = resolvePlatformDownload(downloads, platform, arch)
    return {
      ok: true,
      currentVersion,
      latestVersion: version,
      updateAvailable: compareVersions(currentVersion, version) > 0,
      releaseDate,
      releaseNotes,
      downloadUrl: url,
      downloadLabel: label,
      checkedAt,
    }
  } catch (error) {
    return {
      ok: false,
      currentVersion,
      updateAvailable: false,
      releaseNotes: [],
      checkedAt,
      error: signal.aborted
        ? 'Timed out while checking for updates. Please check your internet connection.'
        : describeFailure(error),
    }
  }
}

/** A failure of the network says only "fetch failed" itself, and has the technical reason as its cause. */
const describeFailure = (error: unknown): string =>
  error instanceof Error && !error.cause ? error.message : 'Could not reach the update server.'
