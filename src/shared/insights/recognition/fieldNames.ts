/** Names of figures that people ask for first. */
export const PREFERRED_MEASURE_RE =
  /(revenue|sales|amount|total|profit|margin|price|cost|value|spend|income|qty|quantity|units|count|orders|registrations|users)/i

/** The words of a name: "unitPriceUSD" gives unit, price, usd. */
export const tokenizeFieldName = (name: string): string[] =>
  name
    .replace(/([a-z0-9])([A-Z])/g, '$1 $2')
    .replace(/([A-Z])([A-Z][a-z])/g, '$1 $2')
    .toLowerCase()
    .split(/[^a-z0-9]+/)
    .filter((token) => token !== '')
