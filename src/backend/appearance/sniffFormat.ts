/** `xml`: markup in which an SVG document may begin further down. */
export type FileFormat = 'jpeg' | 'png' | 'webp' | 'gif' | 'pdf' | 'html' | 'svg' | 'xml' | 'unknown'

/** What a file is by its first bytes. Its name and declared type are never asked. */
export const sniffFormat = (bytes: Buffer): FileFormat => {
  const head = bytes.toString('latin1', 0, 12)
  if (head.startsWith('\xFF\xD8\xFF')) return 'jpeg'
  if (head.startsWith('\x89PNG\r\n\x1A\n')) return 'png'
  if (head.startsWith('RIFF') && head.slice(8) === 'WEBP') return 'webp'
  if (/^GIF8[79]a/.test(head)) return 'gif'
  if (head.startsWith('%PDF-')) return 'pdf'
  // Trimming takes a byte-order mark too.
  const text = bytes.toString('utf8', 0, 512).trimStart().toLowerCase()
  if (/^<(!doctype html|html|script)/.test(text)) return 'html'
  if (/^<(svg|!doctype svg|\?xml.*<svg)/s.test(text)) return 'svg'
  return text.startsWith('<?xml') || text.includes('<svg') ? 'xml' : 'unknown'
}
