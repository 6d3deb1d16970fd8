/**
 * Keys the record of titles, so a new kind needs a title before it compiles.
 */
export type CreatableObjectKind = 'table' | 'view' | 'procedure' | 'function' | 'trigger'
