/** @import { City } from './sources.mjs' */

const LETTERS = new Map([..."øołlđdıi’'ʻ'".matchAll(/../gu)].map(([pair]) => [pair[0], pair[1]]))

/** Plain letters, as they are typed on any keyboard. @param {string} text */
export const toAscii = (text) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(
      /[^ -~]/g,
      (letter) => LETTERS.get(letter) ?? LETTERS.get(letter.toLowerCase())?.toUpperCase() ?? '',
    )

/**
 * The largest place of that name, in a country or in a state of the US.
 * @param {City[]} cities
 * @returns {(country: string, name: string, state?: string) => City}
 */
export const cityFinder = (cities) => {
  /** @type {Map<string, City>} */
  const largest = new Map()
  for (const city of cities) {
    for (const key of [city.country, `${city.country}-${city.adminCode}`]) {
      // "Washington, D.C."
      const [name] = toAscii(city.name).split(',')
      const place = `${key} ${name}`
      if (city.population >= (largest.get(place)?.population ?? 0)) largest.set(place, city)
    }
  }
  return (country, name, state) => {
    const place = `${state ? `${country}-${state}` : country} ${name}`
    const city = largest.get(place)
    if (!city) throw new Error(`There is no ${place}.`)
    return city
  }
}
