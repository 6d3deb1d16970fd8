type Child = Node | string | false | undefined
type Attributes = Record<string, string | number | boolean | undefined>

const fill = <Made extends Element>(
  element: Made,
  attributes: string | Attributes,
  children: Child[],
): Made => {
  const entries = Object.entries(
    typeof attributes === 'string' ? { class: attributes || undefined } : attributes,
  )
  for (const [name, value] of entries) if (value !== undefined) element.setAttribute(name, String(value))
  for (const child of children) if (child) element.append(child)
  return element
}

/** An element with its classes or its attributes. Texts are never read as markup. */
export const html = <Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  attributes: string | Attributes,
  ...children: Child[]
): HTMLElementTagNameMap[Tag] => fill(document.createElement(tag), attributes, children)

export const svg = (
  tag: keyof SVGElementTagNameMap,
  attributes: Attributes,
  ...children: Child[]
): SVGElement => fill(document.createElementNS('http://www.w3.org/2000/svg', tag), attributes, children)

/** The `key` finds the button again when the page is redrawn, so that it keeps the focus. */
export const button = (key: string, attributes: Attributes, onClick: () => void, ...children: Child[]) => {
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

export const emptyNote = (text: string): HTMLElement => html('div', 'bf-empty', text)
