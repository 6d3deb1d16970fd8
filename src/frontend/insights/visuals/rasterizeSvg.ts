import type { SvgPicture } from '@/shared/svgMarkup'

const PIXEL_RATIO = 2
/** From a larger canvas the browser makes an empty image, without an error. */
const LONGEST_SIDE = 65_500
const MOST_PIXELS = 16_000 ** 2

const draw = async (address: string, { width, height }: SvgPicture, background: string): Promise<string> => {
  const ratio = Math.min(
    PIXEL_RATIO,
    LONGEST_SIDE / Math.max(width, height),
    Math.sqrt(MOST_PIXELS / (width * height)),
  )
  if (ratio < 1)
    throw new Error('The visual is too large for an image. Show less of it, or export it as SVG.')
  const image = new Image()
  image.src = address
  await image.decode()
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(width * ratio)
  canvas.height = Math.floor(height * ratio)
  const context = canvas.getContext('2d')
  if (context) {
    // Transparent corners would turn black in a JPEG.
    context.fillStyle = background
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(image, 0, 0, canvas.width, canvas.height)
  }
  const dataUrl = canvas.toDataURL('image/png')
  if (!context || !dataUrl.startsWith('data:image/png')) throw new Error('The image could not be drawn.')
  return dataUrl
}

/** The picture at twice its size, or as large as can be drawn. Rejects with the reason when it can't. */
export const rasterizeSvgToPngDataUrl = async (picture: SvgPicture, background: string): Promise<string> => {
  const address = URL.createObjectURL(new Blob([picture.svgMarkup], { type: 'image/svg+xml' }))
  try {
    return await draw(address, picture, background)
  } finally {
    URL.revokeObjectURL(address)
  }
}
