/** A measure and its value, as formatted by the page. */
export interface ExportKpiCard {
  label: string
  value: string
  /** The change against the comparison. */
  delta?: string
  deltaPositive?: boolean
  subtitle?: string
  accentColor?: string
}
