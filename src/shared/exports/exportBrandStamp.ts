/** Whose export it is: the brand's name, logo and footer note. */
export interface ExportBrandStamp {
  name: string
  logoDataUrl?: string
  footerNote?: string
  /** Leaves out the program's own "Generated with" credit. */
  hideTessarelWatermark: boolean
  primaryHex?: string
  accentHex?: string
}
