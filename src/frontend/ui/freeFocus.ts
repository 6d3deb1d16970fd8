/** The element behind all views, which has the focus while no control has it. */
export const GROUND_ID = 'view'

/** Whether a control may take the focus without taking it from another one. */
export const isFocusFree = (): boolean => {
  const { activeElement } = document
  return activeElement === null || activeElement === document.body || activeElement.id === GROUND_ID
}
