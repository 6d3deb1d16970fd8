/** Any CSS colours. */
export interface ExportThemeColors {
  /**
   * Each colour is required here; a partial theme has to use `Partial`.
   */
  background: string
  surface: string
  primaryAccent: string
  primaryAccentFg: string
  warmAccent: string
  textPrimary: string
  textSecondary: string
  border: string
}
