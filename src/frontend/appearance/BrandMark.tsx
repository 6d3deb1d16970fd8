import logo from '@assets/icons/icon.svg'
import goldLogo from '@assets/icons/icon-aurelin-gold.svg'
import noirLogo from '@assets/icons/icon-aurelin-noir.svg'
import type { AppIconVariant } from '@/shared/app/iconVariant'

const LOGOS: Record<AppIconVariant, string> = {
  default: logo,
  'aurelin-gold': goldLogo,
  'aurelin-noir': noirLogo,
}

export const BrandMark = ({
  size = 24,
  variant = 'default',
}: {
  size?: number
  variant?: AppIconVariant
}) => (
  <img
    src={LOGOS[variant]}
    width={size}
    height={size}
    alt=""
    aria-hidden
    draggable={false}
    className="shrink-0 object-contain"
  />
)
