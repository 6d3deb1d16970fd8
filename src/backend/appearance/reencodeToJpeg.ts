import { type FileFormat, sniffFormat } from './sniffFormat'

const BACKGROUND_MAX_SOURCE_DIMENSION = 8192

const UNSUPPORTED = 'Unsupported or unrecognized image format. Only JPG, PNG, and WebP images are supported.'

const REFUSALS: Record<FileFormat, string | null> = {
  jpeg: null,
  png: null,
  webp: null,
  gif: 'GIF images are not supported. Please choose a static JPG, PNG, or WebP image.',
  pdf: 'PDF files are not supported. Please choose a JPG, PNG, or WebP image.',
  svg: 'SVG images are not supported for security reasons. Please choose a JPG, PNG, or WebP image.',
  html: 'HTML files are not supported. Please choose a JPG, PNG, or WebP image.',
  xml: UNSUPPORTED,
  unknown: UNSUPPORTED,
}

interface EncoderOptions {
  /** The longest side of the result. */
  maxEdge: number
  quality: number
  maxSourceDimension?: number | undefined
}

interface EncodedImage {
  bytes: Buffer
  width: number
  height: number
}

const failToDecode = (cause: unknown): never => {
  throw new Error('Could not decode image file. The image may be corrupted.', { cause })
}

/** The picture alone, upright and on white: metadata, profiles and whatever else the file held are left behind. */
export const reencodeToJpeg = async (
  bytes: Buffer,
  { maxEdge, quality, maxSourceDimension: limit = BACKGROUND_MAX_SOURCE_DIMENSION }: EncoderOptions,
): Promise<EncodedImage> => {
  // Before the codec sees the bytes: it would draw an SVG or a GIF as well.
  const refusal = bytes.length === 0 ? 'Image file is empty.' : REFUSALS[sniffFormat(bytes)]
  if (refusal) throw new Error(refusal)

  const { default: sharp } = await import('sharp')
  sharp.cache(false)
  // A small file can declare gigabytes of pixels, so the header is judged before any is decoded.
  const image = sharp(bytes, { limitInputPixels: false, failOn: 'error' })
  const { width, height } = await image.metadata().catch(failToDecode)
  if (width > limit || height > limit) {
    throw new Error(
      `Image dimensions (${width}×${height}) exceed the maximum supported size of ${limit}×${limit}px.`,
    )
  }
  const { data, info } = await image
    .autoOrient()
    .resize(maxEdge, maxEdge, { fit: 'inside', withoutEnlargement: true })
    .flatten({ background: 'white' })
    .jpeg({ quality })
    .toBuffer({ resolveWithObject: true })
    .catch(failToDecode)
  return { bytes: data, width: info.width, height: info.height }
}
