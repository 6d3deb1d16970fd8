/*
 * Checks typed input for a number, ignoring blanks around it.
 */
import { isDecimalText } from '@/shared/isDecimalText'

export const isValidNumericParameterInput = (raw: string): boolean => isDecimalText(raw.trim())
