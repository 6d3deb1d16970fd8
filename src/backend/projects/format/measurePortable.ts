/** How much an item adds to a project file. It's indented by three levels there. */
export const measurePortable = (item: object): number => {
  const measure = (items: object[]) => Buffer.byteLength(JSON.stringify({ payload: { items } }, null, 2))
  return measure([item]) - measure([])
}
