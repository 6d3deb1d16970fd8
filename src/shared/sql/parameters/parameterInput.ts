import { isDecimalText } from '@/shared/isDecimalText'
import { localForms } from '@/shared/localForms'
import { explainMistyped, readTypedMoment, readTypedNumber } from '@/shared/typedValues'

/** Databases read days like Americans. From anybody else they get ISO days, and plain numbers. */
const speaksSql = (): boolean => localForms().dayOrder === 'mdy'

export const readNumericParameterInput = (raw: string): string | undefined => {
  const text = raw.trim()
  if (!speaksSql()) return readTypedNumber(text)
  return isDecimalText(text) ? text : undefined
}

export const isValidNumericParameterInput = (raw: string): boolean =>
  readNumericParameterInput(raw) !== undefined

export const readTextParameterInput = (raw: string): string =>
  (speaksSql() ? undefined : readTypedMoment(raw)) ?? raw

export const explainNumericParameterInput = (raw: string): string =>
  speaksSql()
    ? 'Enter a valid number or switch the type to Text.'
    : `${explainMistyped(raw, 'number')} For a day, switch the type to Text.`
