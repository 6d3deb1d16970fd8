type Attributes = Record<string, string | number | boolean | undefined>
type Part = Attributes | Node | string | false | undefined

const fill = <Made extends Element>(element: Made, parts: Part[]): Made => {
  for (const part of parts) {
    if (typeof part === 'string' || part instanceof Node) element.append(part)
    else
      for (const [name, value] of Object.entries(part || {}))
        if (value !== undefined) element.setAttribute(name, String(value))
  }
  return element
}

/** A tag with its classes, such as `div.bf-tile`, with its attributes and children. Texts are never read as markup. */
export const html = (selector: string, ...parts: Part[]): HTMLElement => {
  const [tag = '', ...names] = selector.split('.')
  return fill(document.createElement(tag), [{ class: names.join(' ') || undefined }, ...parts])
}

export const svg = (tag: keyof SVGElementTagNameMap, ...parts: Part[]): SVGElement =>
  fill(document.createElementNS('http://www.w3.org/2000/svg', tag), parts)

/** The `key` finds the button again when the page is redrawn, so that it keeps the focus. */
export const button = (key: string, attributes: Attributes, onClick: () => void, ...children: Part[]) => {
  const element = html('button', { type: 'button', 'data-key': key, ...attributes }, ...children)
  element.addEventListener('click', onClick)
  return element
}

/** For a row or a cell of a drawing, which can't be a button. */
export const makePressable = (element: HTMLElement | SVGElement, key: string, onPress: () => void): void => {
  element.dataset.key = key
  element.tabIndex = 0
  element.addEventListener('click', onPress)
  element.addEventListener('keydown', (event) => {
    if (!(event instanceof KeyboardEvent) || (event.key !== 'Enter' && event.key !== ' ')) return
    event.preventDefault()
    onPress()
  })
}

export const classes = (...names: (string | false | undefined)[]): string => names.filter(Boolean).join(' ')

export const emptyNote = (text: string): HTMLElement => html('div.bf-empty', text)
