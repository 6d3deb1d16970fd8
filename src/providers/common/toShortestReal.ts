/** Single precision keeps half as many digits: the shortest number that means the same there. */
export const toShortestReal = (value: number): number =>
  [6, 7, 8, 9]
    .map((digits) => Number(value.toPrecision(digits)))
    .find((short) => Math.fround(short) === value) ?? value
