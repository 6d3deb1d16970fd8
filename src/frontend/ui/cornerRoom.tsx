import { create } from 'zustand'

const useRoom = create(() => ({ height: 0 }))

/** Keeps room for something that floats over the corner of a view, until the returned function is called. */
export const reserveCorner = (height: number): (() => void) => {
  useRoom.setState({ height })
  return () => useRoom.setState({ height: 0 })
}

/** How far a view scrolls past its end, so that nothing floating in the corner hides its last line. */
export const useCornerRoom = (): number => useRoom(({ height }) => height)

/** Stands at the end of a page that scrolls. */
export const CornerRoom = () => {
  const height = useCornerRoom()
  return height > 0 && <div aria-hidden style={{ height }} />
}
