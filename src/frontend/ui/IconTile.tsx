import { cx } from './cx'
import type { Icon } from './icon'
import { type Tone, toneLook } from './tone'

const sizes = { small: 'size-5 rounded-sm', normal: 'size-7 rounded-md', large: 'size-9 rounded-lg' }

/** An icon on a small coloured square: the sign of a connection, a source or a field. */
export const IconTile = ({
  icon: Icon,
  tone = 'sky',
  size = 'normal',
}: {
  icon: Icon
  tone?: Tone
  size?: keyof typeof sizes
}) => (
  <span className={cx('grid shrink-0 place-items-center', sizes[size], toneLook[tone])}>
    <Icon className={size === 'small' ? 'size-3.5' : 'size-4'} />
  </span>
)
