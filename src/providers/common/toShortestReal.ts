/** The shortest number with the same value in single precision, which keeps half as many digits. */
export const toShortestReal = (value: number): number =>
  [6, 7, 8, 9]
    .map((digits) => Number(value.toPrecision(digits)))
    .find((short) => Math.fround(short) === value) ?? value
