import { cx } from './cx'
import type { Icon } from './icon'

/** An icon that keeps a colour of its own wherever a control shows it: `tinted(Star, 'text-warm')`. */
export const tinted =
  (Icon: Icon, colour: string): Icon =>
  ({ className }) => <Icon className={cx(className, colour)} />
