/** The ids of a sample's saved work, by which it is known again. Those of ZozorUD name no slug. */
export const itemIdsOf = (slug: string) => {
  const sample = slug ? `sample-${slug}` : 'sample'
  return {
    query: (name: string) => `${sample}-sq-${name}`,
    insight: (name: string) => `${sample}-ins-${name}`,
    worksheet: (name: string) => `${sample}-ws-${name}`,
  }
}
