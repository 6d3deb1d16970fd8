const field =
  'input:not([type=hidden], [type=radio]:not(:checked), :disabled, [readonly]), textarea:not(:disabled, [readonly])'

/**
 * Where the focus goes when a layer opens: to what carries `data-autofocus`, else to the first field, else to the
 * main action, else to the layer itself.
 */
export const focusFirst = (layer: HTMLElement) => {
  const target = ['[data-autofocus]', field, '[data-main-action]:enabled']
    .map((selector) => layer.querySelector<HTMLElement>(selector))
    .find((element) => element !== null)
  ;(target ?? layer).focus({ preventScroll: true })
  if (target instanceof HTMLInputElement) target.select()
}
