import { type ReactNode, useState } from 'react'
import { AURELIN_PALETTES, DEFAULT_PALETTE, PALETTES } from '@/frontend/appearance/palettes'

export const Rows = ({ children }: { children: ReactNode }) => <div className="grid gap-3">{children}</div>

export const Row = ({ children }: { children: ReactNode }) => (
  <div className="flex flex-wrap items-center gap-2">{children}</div>
)

interface HeldProps<Value> {
  from: Value
  children: (value: Value, set: (value: Value) => void) => ReactNode
}

/** Keeps the value of one example, so that it can be tried. */
export const Held = <Value,>({ from, children }: HeldProps<Value>) => {
  const [value, setValue] = useState(from)
  return children(value, setValue)
}

export const paletteOptions = [DEFAULT_PALETTE, ...PALETTES, ...AURELIN_PALETTES].map(({ id, name }) => ({
  value: id,
  label: name,
}))
