import type { ComponentType } from 'react'

/** An icon as a control takes it: of the icon set or drawn by us. The control decides size and colour. */
export type Icon = ComponentType<{ className?: string }>
