/** How many items pass, in a list where all that pass come first. A binary search tests only a few. */
export const countWhile = <Item>(items: ArrayLike<Item>, passes: (item: Item) => boolean): number => {
  let low = 0
  let high = items.length
  while (low < high) {
    const middle = (low + high) >> 1
    const item = items[middle]
    if (item !== undefined && passes(item)) low = middle + 1
    else high = middle
  }
  return low
}
