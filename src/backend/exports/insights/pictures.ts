import type { SharpOptions } from 'sharp'
import { decodeDataUrl } from './reportContent'

const JPEG_QUALITY = 92
const SLIDE_PIXELS = { width: 2048, height: 1152 }
const LOGO_PIXELS = 512
const BLUR_PX = 8

const open = async (bytes: Uint8Array, options?: SharpOptions) => {
  const { default: sharp } = await import('sharp')
  return sharp(bytes, options)
}

const toDataUrl = (type: string, bytes: Buffer): string =>
  `data:image/${type};base64,${bytes.toString('base64')}`

/** A JPEG has no transparency: without a ground, transparent pixels would be black. */
export const encodeJpeg = async (png: Uint8Array, ground: string): Promise<Uint8Array> =>
  (await open(png))
    .flatten({ background: ground })
    .jpeg({ quality: JPEG_QUALITY, chromaSubsampling: '4:4:4' })
    .toBuffer()

/** In pixels. */
export const measurePicture = async (dataUrl: string): Promise<{ width: number; height: number }> =>
  (await open(decodeDataUrl(dataUrl))).metadata()

/** Cuts the photo to the shape of a slide, which would otherwise stretch it. */
export const toSlidePhotoDataUrl = async (dataUrl: string): Promise<string> => {
  const photo = await open(decodeDataUrl(dataUrl))
  return toDataUrl(
    'jpeg',
    await photo.resize(SLIDE_PIXELS).flatten({ background: 'white' }).jpeg().toBuffer(),
  )
}

/** Blurs the photo here. If the page's styles did, each page of a PDF would grow by megabytes. */
export const blurPhoto = async (dataUrl: string, width: number): Promise<string> => {
  const photo = (await open(decodeDataUrl(dataUrl))).resize(width).flatten({ background: 'white' })
  return toDataUrl('jpeg', await photo.blur(BLUR_PX).jpeg({ quality: JPEG_QUALITY }).toBuffer())
}

/** As a PNG, which every program that shows slides can read. Nothing for a logo that can't be decoded. */
export const toPptxSafeLogoDataUrl = async (dataUrl: string): Promise<string | undefined> => {
  try {
    // A drawing is scaled while it is drawn, so its own size may be any.
    const limitInputPixels = !/^data:image\/svg/i.test(dataUrl)
    const logo = await open(decodeDataUrl(dataUrl), { limitInputPixels })
    return toDataUrl('png', await logo.resize(LOGO_PIXELS, LOGO_PIXELS, { fit: 'inside' }).png().toBuffer())
  } catch {
    return undefined
  }
}
