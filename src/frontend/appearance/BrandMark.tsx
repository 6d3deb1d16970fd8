/*
 * Draws the program's icon as a decorative square image, in the variant asked for or else the one
 * from the theme store.
 */
import logo from '@assets/icons/icon.svg'
import goldLogo from '@assets/icons/icon-aurelin-gold.svg'
import noirLogo from '@assets/icons/icon-aurelin-noir.svg'
import type { AppIconVariant } from '@/shared/app/iconVariant'
import { useThemeStore } from './themeStore'

/**
 * A new variant must get its image here, or the type check fails.
 */
const LOGOS: Record<AppIconVariant, string> = {
  default: logo,
  'aurelin-gold': goldLogo,
  'aurelin-noir': noirLogo,
}

interface BrandMarkProps {
  /**
   * Width and height in pixels.
   */
  size?: number
  /** The user's chosen icon, if left out. */
  variant?: AppIconVariant
}

export const BrandMark = ({ size = 24, variant }: BrandMarkProps) => {
  // Read even when `variant` is given, since a hook can't be called conditionally.
  const chosen = useThemeStore((state) => state.effectiveIconVariant)
  return (
    <img
      src={LOGOS[variant ?? chosen]}
      width={size}
      height={size}
      alt=""
      aria-hidden
      draggable={false}
      className="shrink-0 object-contain"
    />
  )
}
