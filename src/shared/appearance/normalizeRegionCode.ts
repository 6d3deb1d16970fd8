import { trimmed } from '@/shared/storedValues'

/** The region of a country code or a locale tag, in capitals. Great Britain is "UK", as the holidays call it. */
export const normalizeRegionCode = (value: unknown): string | null => {
  const text = trimmed(value)
  const [, ...subtags] = text.split(/[-_]/).filter(Boolean)
  const region = /[-_]/.test(text) ? subtags.find((subtag) => /^[a-z]{2}$/i.test(subtag)) : text
  if (!region) return null
  return region.toUpperCase() === 'GB' ? 'UK' : region.toUpperCase()
}
