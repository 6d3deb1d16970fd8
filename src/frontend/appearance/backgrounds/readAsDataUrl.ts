/**
 * Gives a blob as a base64 data URL. The loadend event follows success and failure alike, so the
 * result's type decides between resolving and rejecting.
 */
export const readAsDataUrl = (blob: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onloadend = () =>
      typeof reader.result === 'string'
        ? resolve(reader.result)
        : reject(new Error('Could not read the selected image file.'))
    reader.readAsDataURL(blob)
  })
