/** Whether keys pressed there are typed: a field, a list to choose from, a code editor. Not a sheet between edits. */
export const isEditableTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (target.isContentEditable ||
    target.matches('textarea, select, input:not([type=checkbox], [type=radio], [type=range], [data-idle])'))
