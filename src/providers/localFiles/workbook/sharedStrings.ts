import { createXmlScanner, type XmlHandler } from './xmlScanner'
import type { ZipArchive } from './zipArchive'

/** Characters that XML can't hold are written as their number, such as _x000D_. */
export const decodeEscapes = (text: string): string =>
  text.includes('_x')
    ? text.replace(/_x([\dA-Fa-f]{4})_/g, (_escape, code: string) =>
        String.fromCharCode(Number.parseInt(code, 16)),
      )
    : text

/** Joins the runs of a formatted text. Its phonetic reading, which can stand beside it, is left out. */
export const createTextReader = (finish: (text: string) => void, element: string): Required<XmlHandler> => {
  let text = ''
  let isText = false
  let isPhonetic = false
  return {
    open: (name) => {
      if (name === element) text = ''
      if (name === 'rPh') isPhonetic = true
      isText = name === 't' && !isPhonetic
    },
    text: (part) => {
      if (isText) text += part
    },
    close: (name) => {
      isText = false
      if (name === 'rPh') isPhonetic = false
      if (name === element) finish(decodeEscapes(text))
    },
  }
}

export const readSharedStrings = async (archive: ZipArchive, path: string | undefined): Promise<string[]> => {
  const strings: string[] = []
  if (path) {
    const reader = createTextReader((text) => strings.push(text), 'si')
    await archive.readText(path, createXmlScanner(reader))
  }
  return strings
}
