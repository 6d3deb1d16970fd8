interface UpdateCheckBase {
  currentVersion: string
  updateAvailable: boolean
  releaseNotes: string[]
  checkedAt: string
}

export type UpdateCheckResult =
  | (UpdateCheckBase & {
      ok: true
      latestVersion: string
      releaseDate?: string
      downloadUrl: string
      downloadLabel: string
    })
  | (UpdateCheckBase & { ok: false; updateAvailable: false; error: string })
