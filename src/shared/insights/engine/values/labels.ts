/** The label of blank cells, which a filter lists to select them. */
export const BLANK_LABEL = '(Blank)'

/** The label of what a cut to the first few leaves over. */
export const OTHER_LABEL = 'Other'
