/** The little Markdown that suggestions are described in: lines, with names between backquotes. */
export const renderDocumentation = (markdown: string): HTMLElement => {
  const element = document.createElement('div')
  for (const line of markdown.split('\n')) {
    const paragraph = element.appendChild(document.createElement('p'))
    line.split('`').forEach((text, index) => {
      if (index % 2 === 0) paragraph.append(text)
      else paragraph.appendChild(document.createElement('code')).textContent = text
    })
  }
  return element
}
