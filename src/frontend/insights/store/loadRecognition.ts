type Recognition = typeof import('@/shared/insights/recognition/classifyFields')

let recognition: Promise<Recognition> | undefined

/** Columns are told apart with the help of a gazetteer, which is large: it comes with the first rows. */
export const loadRecognition = (): Promise<Recognition> => {
  recognition ??= import('@/shared/insights/recognition/classifyFields').catch((error) => {
    recognition = undefined
    throw error
  })
  return recognition
}
