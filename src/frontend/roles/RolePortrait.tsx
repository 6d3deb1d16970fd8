/*
 * Draws a portrait for each workspace role as inline SVG. LOOKS holds what differs between roles,
 * and Figure paints the shared head and shoulders with it. The two exported components wrap that
 * figure in their own frame, one with a ring and a badge, the other cropped to the head. Colours
 * travel as CSS variables: the outer svg sets the tint and garment, the figure sets skin and ink,
 * and the shapes inside read them.
 */
import { type ReactNode, useId } from 'react'
import { cx } from '@/frontend/ui/cx'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'

/** Drawn on a square of 64, the head around (32, 28). */
interface Look {
  /** Sets `--tint` and `--garment`. */
  colours: string
  /**
   * Painted over the garment but under the neck and head, which cover its upper part.
   */
  collar: ReactNode
  /**
   * Painted before the garment and head, so only what sticks out around them is seen. For long
   * hair.
   */
  hairBehind?: string
  /**
   * Painted over the head, so its lower edge forms the hairline.
   */
  hair: string
  /**
   * Also makes the eyes smaller, with a stroke of 2 instead of 3, so that they fit inside the
   * lenses.
   */
  glasses?: boolean
  /** Around (0, 0). */
  badge: string
}

/**
 * Typed as a Record over WorkspaceRole, so adding a role without a look fails to compile.
 */
const LOOKS: Record<WorkspaceRole, Look> = {
  developer: {
    colours: '[--garment:var(--primary-accent)] [--tint:var(--status-sky-bg)]',
    collar: <path d="m23.5 47.5 8.5 8 8.5-8" className="fill-none stroke-2 stroke-(--skin)/85" />,
    hair: 'M19 28c-2.5-10 3-17 12.5-17 4 0 6 1 7.5 2.5 5.5.5 8 7 6 14.5-.8-3-1.8-5.5-3.5-8-5 3.5-13 4-19.5 2.5C20.5 24 19.5 26 19 28Z',
    glasses: true,
    badge: 'm-4-3.5-3.5 3.5 3.5 3.5m8-7 3.5 3.5-3.5 3.5M1.2-5l-2.4 10',
  },
  dba: {
    colours: '[--garment:var(--status-mint-fg)] [--tint:var(--status-mint-bg)]',
    collar: <path d="M24.5 45.5h15L32 61Z" className="fill-(--skin)/90" />,
    hair: 'M19.2 27c-1.7-9 3.3-14.5 12.8-14.5S46.5 18 44.8 27c-1.3-2-2-4-2.3-6.5-6.5-1.3-14.5-1.3-21 0-.3 2.5-1 4.5-2.3 6.5Z',
    badge: 'M0-6.5 5.5-4.5v4C5.5 3 3.3 5.5 0 6.8-3.3 5.5-5.5 3-5.5-.5v-4ZM-2.3 0l1.7 1.7 3-3.2',
  },
  analyst: {
    colours: '[--garment:var(--status-amber-fg)] [--tint:var(--status-amber-bg)]',
    collar: <path d="M24.5 45.5h15c0 11-15 11-15 0Z" className="fill-(--skin)" />,
    hairBehind:
      'M32 11.5c10 0 15.5 7 15.5 16.5 0 8 1 13 2.5 21H14c1.5-8 2.5-13 2.5-21 0-9.5 5.5-16.5 15.5-16.5Z',
    hair: 'M19 28c-.5-9 4.5-14 13-14s13.5 5 13 14c-4.5-1-8-4-9.5-8-3.5 4.5-9.5 7-16.5 8Z',
    badge: 'M-4.5 5V1.5M0 5v-6.5M4.5 5V-5',
  },
}

/** They change places in the dark, or the faces would look like photo negatives. */
const SKIN_AND_INK =
  '[--ink:var(--text-primary)] [--skin:var(--workspace-bg)] dark:[--ink:var(--outer-shell)] dark:[--skin:var(--text-primary)]'

/** Head and shoulders on a disc. */
const Figure = ({ collar, hairBehind, hair, glasses }: Look) => {
  // An id for each instance, because url(#…) looks through the whole page and several figures can
  // be on it at once.
  const clip = useId()
  // The order of the shapes is the order of painting, from back to front. The clip cuts the
  // shoulders, which reach down to 66, at the edge of the disc. The eyes are paths of zero length
  // and appear as dots only because of the round line caps set on the group.
  return (
    <g className={SKIN_AND_INK} clipPath={`url(#${clip})`} strokeLinecap="round" strokeLinejoin="round">
      <clipPath id={clip}>
        <circle cx="32" cy="32" r="32" />
      </clipPath>
      <circle
        cx="32"
        cy="32"
        r="32"
        className="fill-(--tint) dark:fill-[color-mix(in_srgb,var(--garment)_42%,var(--tint))]"
      />
      {hairBehind && <path d={hairBehind} className="fill-(--ink)" />}
      <path d="M8 66c0-13 8-20 19-20.5h10C48 46 56 53 56 66Z" className="fill-(--garment)" />
      {collar}
      <path d="M28 38v7.5c2 3 6 3 8 0V38" className="fill-(--skin) stroke-[1.4] stroke-(--ink)" />
      <circle cx="32" cy="28.5" r="12.5" className="fill-(--skin) stroke-[1.6] stroke-(--ink)" />
      <path d={hair} className="fill-(--ink)" />
      {glasses && (
        <g className="fill-(--tint) dark:fill-(--skin) stroke-[1.4] stroke-(--ink)">
          <rect x="23" y="26.3" width="7.5" height="6" rx="2.5" />
          <rect x="33.5" y="26.3" width="7.5" height="6" rx="2.5" />
          <path d="M30.5 28.8h3" />
        </g>
      )}
      <path d="M27 29.5h0m10 0h0" strokeWidth={glasses ? 2 : 3} className="stroke-(--ink)" />
      <path d="M28.7 35.3c2 1.9 4.6 1.9 6.6 0" className="fill-none stroke-[1.5] stroke-(--ink)" />
    </g>
  )
}

interface RolePortraitProps {
  role: WorkspaceRole
  /**
   * Changes the ring around the disc and the outline of the badge, not the colours of the figure.
   */
  selected: boolean
  className?: string
}

/** The figure with its role's badge, which is ringed in the colour of the card behind it. */
export const RolePortraitSvg = ({ role, selected, className }: RolePortraitProps) => {
  const look = LOOKS[role]
  // The view box is just large enough for the badge: centred at (56, 54) with radius 13.5 and half
  // of a stroke of 3, it reaches 71 across and 69 down, which are the right and bottom edges. One
  // unit is one pixel at this size.
  return (
    <svg
      aria-hidden="true"
      viewBox="-1 -3 72 72"
      width="72"
      height="72"
      className={cx(look.colours, className)}
    >
      <Figure {...look} />
      <circle
        cx="32"
        cy="32"
        r="32"
        className={cx('fill-none', selected ? 'stroke-accent' : 'stroke-line')}
      />
      <g transform="translate(56 54)" strokeLinecap="round" strokeLinejoin="round">
        <circle
          r="13.5"
          className={cx('fill-(--garment) stroke-3', selected ? 'stroke-surface-press' : 'stroke-subtle')}
        />
        <path
          d={look.badge}
          strokeWidth={role === 'analyst' ? 2.8 : 1.6}
          className={cx('fill-none', role === 'developer' ? 'stroke-accent-fg' : 'stroke-surface')}
        />
      </g>
    </svg>
  )
}

/**
 * Sets the same two variables as the colours of a look, so the figure needs no separate drawing
 * for the inactive state.
 */
const NEUTRAL = '[--garment:var(--text-secondary)] [--tint:var(--workspace-bg)]'

interface RoleAvatarProps {
  role: WorkspaceRole
  active: boolean
  /**
   * Width and height in pixels for a view of 50 units: at 29, one unit is 0.58 pixels. The rounded
   * class then cuts the square view to a circle.
   */
  size?: number
}

/** The same figure from nearer; in colour only while active. */
export const RoleAvatarHeadSvg = ({ role, active, size = 24 }: RoleAvatarProps) => (
  <svg
    aria-hidden="true"
    viewBox="7 6 50 50"
    width={size}
    height={size}
    className={cx('shrink-0 rounded-full', active ? LOOKS[role].colours : NEUTRAL)}
  >
    <Figure {...LOOKS[role]} />
  </svg>
)
