/** Splits the entries into lines, with as many on each as fit. */
export const breakLegend = <Entry extends { width: number }>(entries: Entry[], room: number): Entry[][] => {
  const lines: Entry[][] = []
  let left = 0
  for (const entry of entries) {
    left -= entry.width
    const line = lines.at(-1)
    if (line && left >= 0) line.push(entry)
    else {
      lines.push([entry])
      left = room - entry.width
    }
  }
  return lines
}
