import type { Point, Size } from './place'

const turn = (a: Point, b: Point, c: Point) => (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)

/**
 * Is the pointer on its way to the submenu? It is while it stays in the triangle between the place where it left
 * the submenu's row and the near edge of the submenu, so a diagonal path may cross other rows.
 */
export const isHeadingFor = (submenu: Point & Size, left: Point, pointer: Point) => {
  const edge = submenu.x > left.x ? submenu.x : submenu.x + submenu.width
  const top = { x: edge, y: submenu.y }
  const bottom = { x: edge, y: submenu.y + submenu.height }
  const turns = [turn(left, top, pointer), turn(top, bottom, pointer), turn(bottom, left, pointer)]
  return turns.every((value) => value >= 0) || turns.every((value) => value <= 0)
}
