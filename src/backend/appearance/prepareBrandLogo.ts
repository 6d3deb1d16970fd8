import { reencodeToJpeg } from './reencodeToJpeg'
import { sanitizeBrandLogoSvg } from './sanitizeBrandLogoSvg'
import { sniffFormat } from './sniffFormat'

const BRAND_LOGO_MAX_BYTES = 2 * 1024 * 1024

const REFUSED_KINDS = { jpeg: 'JPEG logos', gif: 'GIF logos', pdf: 'PDF files', html: 'HTML files' }

export const checkLogoSize = (size: number): void => {
  if (size === 0) throw new Error('Logo file is empty.')
  if (size > BRAND_LOGO_MAX_BYTES) throw new Error('Logo exceeds the 2 MB maximum file size limit.')
}

/** Throws for a PNG or WebP that can't be drawn, or that would unpack to gigabytes of pixels. */
export const checkLogoPicture = async (bytes: Buffer): Promise<void> => {
  const format = sniffFormat(bytes)
  if (format === 'png' || format === 'webp') await reencodeToJpeg(bytes, { maxEdge: 64, quality: 50 })
}

/** What is stored of a logo file: a PNG or WebP as it is, an SVG written anew. Throws the reason for a refusal. */
export const validateAndPrepareBrandLogo = (
  bytes: Buffer,
): { bytes: Buffer; ext: 'png' | 'webp' | 'svg' } => {
  checkLogoSize(bytes.length)
  const format = sniffFormat(bytes)
  switch (format) {
    case 'png':
    case 'webp':
      return { bytes, ext: format }
    case 'svg':
    case 'xml': {
      const sanitized = Buffer.from(sanitizeBrandLogoSvg(bytes.toString('utf8')))
      if (sanitized.length > BRAND_LOGO_MAX_BYTES) {
        throw new Error('Sanitized SVG logo exceeds the 2 MB maximum file size limit.')
      }
      return { bytes: sanitized, ext: 'svg' }
    }
    case 'unknown':
      throw new Error('Unsupported or unrecognized logo format. Only PNG, WebP, and SVG logos are supported.')
    default:
      throw new Error(`${REFUSED_KINDS[format]} are not supported. Please choose a PNG, WebP, or SVG logo.`)
  }
}
