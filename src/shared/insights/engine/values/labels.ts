/** The label of blank cells, which a filter lists to select them. */
export const BLANK_LABEL = '(Blank)'

/** The label for everything beyond the first few categories. */
export const OTHER_LABEL = 'Other'
