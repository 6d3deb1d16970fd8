/** The same map when it holds nothing of the connection. */
export const withoutConnection = <T>(map: Record<string, T>, connectionId: string): Record<string, T> => {
  if (!Object.hasOwn(map, connectionId)) return map
  const { [connectionId]: _removed, ...others } = map
  return others
}
