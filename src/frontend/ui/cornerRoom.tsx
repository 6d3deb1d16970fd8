import { create } from 'zustand'

const useRoom = create(() => ({ height: 0 }))

/** For what floats over the corner of a view, until the answer is called. */
export const reserveCorner = (height: number): (() => void) => {
  useRoom.setState({ height })
  return () => useRoom.setState({ height: 0 })
}

/** How much a view scrolls on behind its end, so that its last line can be brought out from under what floats there. */
export const useCornerRoom = (): number => useRoom(({ height }) => height)

/** The end of a page that scrolls. */
export const CornerRoom = () => {
  const height = useCornerRoom()
  return height > 0 && <div aria-hidden style={{ height }} />
}
