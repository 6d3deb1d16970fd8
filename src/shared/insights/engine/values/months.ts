/*
 * Short month names in calendar order, January being at index 0.
 */
import { wordsOf } from '@/shared/wordsOf'

export const MONTH_SHORT_NAMES = wordsOf('Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec')
