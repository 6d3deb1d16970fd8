/*
 * Copies the option and lets the fields of `STILL` win.
 */
import { STILL } from '@/frontend/insights/charts/option/buildAnimationOptionFields'

export const withSuppressedAnimation = <Option extends object>(option: Option): Option => ({
  ...option,
  ...STILL,
})
