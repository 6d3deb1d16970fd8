import { Calculator, SquareFunction } from 'lucide-react'
import { cx } from '@/frontend/ui/cx'
import { tinted } from '@/frontend/ui/tinted'

export const WarmCalculator = tinted(Calculator, 'text-warm')
export const WarmFunction = tinted(SquareFunction, 'text-warm')

/** Beside the letter or the heading of a column of formulas. */
export const FxMark = ({ className }: { className?: string }) => (
  <span aria-hidden="true" className={cx('font-mono font-semibold text-2xs text-amber-fg italic', className)}>
    fx
  </span>
)

/** For a button. */
export const FxIcon = () => (
  <i aria-hidden="true" className="font-mono font-semibold text-sm before:content-['fx']" />
)
