/** The element behind all views, which has the focus while no control has it. */
export const GROUND_ID = 'view'

/** Whether a control may take the focus without taking it from another one. */
export const isFocusFree = (): boolean => {
  const { activeElement } = document
  return activeElement === null || activeElement === document.body || activeElement.id === GROUND_ID
}

let openedFrom: Element | null = null

/** Where the focus is once a view has been opened. Null while it is being opened. */
export const noteOpenedFrom = (element: Element | null): void => {
  openedFrom = element
}

/** Whether a view may take the focus as it appears: not if it comes late and the user has gone to another control. */
export const mayViewTakeFocus = (): boolean =>
  openedFrom === null || openedFrom === document.activeElement || isFocusFree()
