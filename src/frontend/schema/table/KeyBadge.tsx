/*
 * Marks a column as part of a primary or foreign key with a small coloured badge, whose title
 * spells out the short text. Icon, colour and meaning come from one lookup.
 */
import { KeyRound, Link2 } from 'lucide-react'
import { cx } from '@/frontend/ui/cx'
import { toneLook } from '@/frontend/ui/tone'

const badges = {
  PK: { icon: KeyRound, look: toneLook.mint, meaning: 'Primary key' },
  FK: { icon: Link2, look: toneLook.sky, meaning: 'Foreign key' },
}

export const KeyBadge = ({ of }: { of: keyof typeof badges }) => {
  const { icon: Icon, look, meaning } = badges[of]
  return (
    <span
      title={meaning}
      className={cx('inline-flex items-center gap-1 rounded-sm px-1.5 font-semibold text-2xs', look)}
    >
      <Icon className="size-2.5" />
      {of}
    </span>
  )
}
