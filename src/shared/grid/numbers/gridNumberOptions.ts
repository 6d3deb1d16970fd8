/** What is known of a column besides its name. */
export interface GridNumberOptions {
  dataType?: string
  isPrimaryKey?: boolean
  isForeignKey?: boolean
  isIdentity?: boolean
}
