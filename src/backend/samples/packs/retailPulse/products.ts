/*
 * Builds the 90 product rows of the retail sample from a table of five categories. Each category
 * states its count, price and margin ranges, brands and base names, and the generator walks them
 * in that order. Names, brands and SKUs follow from a product's position, while the caller's
 * random stream supplies the rest. A changed count therefore shifts the IDs, SKUs and draws of
 * every later category.
 */
import { namesOf } from '@/backend/samples/kit/names'
import { type Prng, pickInTurn, round2 } from '@/backend/samples/kit/prng'
import { makeRows } from '@/backend/samples/kit/rows'

export const RETAIL_SEED = 'retail-ecommerce:v1'

/** `price` is the least, likeliest and highest; `demand` weighs a product's chance to be bought, `returns` to come back. */
export const RETAIL_CATEGORIES = [
  {
    name: 'Apparel',
    count: 22,
    price: [48, 95, 240],
    margin: [0.54, 0.66],
    demand: 24,
    returns: 0.85,
    brands: ['Everloom', 'NorthThread', 'Vela Wear', 'Cinder & Oak'],
    bases: `Merino Crew Sweater, All-Weather Trench, Selvedge Denim Jacket, Linen Utility Shirt, Cashmere Scarf,
      Performance Chino, Quilted Vest, Organic Cotton Hoodie, Tailored Wool Coat`,
  },
  {
    name: 'Footwear',
    count: 18,
    price: [78, 135, 265],
    margin: [0.48, 0.6],
    demand: 13,
    returns: 0.72,
    brands: ['StrideCraft', 'TrailPeak', 'AeroStep'],
    bases: `Carbon Runner Pro, Waterproof Chelsea Boot, Trail Grip Hiker, Knit Everyday Sneaker, Leather Loafer,
      Insulated Winter Boot`,
  },
  {
    name: 'Home',
    count: 18,
    price: [42, 120, 340],
    margin: [0.45, 0.58],
    demand: 14,
    returns: 0.35,
    brands: ['Hearthline', 'Stillwater Living', 'ModaCraft'],
    bases: `Stoneware Dinner Set, Weighted Linen Throw, Espresso Burr Grinder, Smart Air Purifier,
      Cast Iron Dutch Oven, Modular Desk Lamp`,
  },
  {
    name: 'Electronics',
    count: 16,
    price: [89, 249, 649],
    margin: [0.34, 0.46],
    demand: 18,
    returns: 0.55,
    brands: ['VoltEdge', 'Auralis', 'PixelCore'],
    bases: `Noise-Cancel Headphones, 4K OLED Travel Monitor, Mechanical Keyboard, Ultra-Slim Power Bank,
      Spatial Soundbar, Action Camera 5K`,
  },
  {
    name: 'Outdoor',
    count: 16,
    price: [55, 165, 420],
    margin: [0.46, 0.59],
    demand: 10,
    returns: 0.35,
    brands: ['RidgeLine Gear', 'SummitForge', 'AlpineCo'],
    bases: `Ultralight 2P Tent, Titanium Camp Stove, Insulated Hydration Pack, 35L Alpine Daypack,
      Down Sleeping Bag, Carbon Trekking Poles`,
  },
] as const

/** Only prices, costs and stock are drawn. */
export const generateRetailProducts = (rng: Prng) =>
  RETAIL_CATEGORIES.flatMap((category) => makeRows(category.count, (id) => ({ category, at: id - 1 }))).map(
    ({ category: { name, price, margin, brands, bases, demand, returns }, at }, index) => {
      // Here `at` counts within the category and `index` across all of them, both from 0.
      const brand = pickInTurn<string>(brands, at)
      const products = namesOf(bases)
      // Goes up each time the base names have been used once. Footwear has three brands and six
      // bases, so positions 0 and 6 are both StrideCraft Carbon Runner Pro, and only the suffix "
      // Edition 2" tells the second one apart.
      const edition = Math.floor(at / products.length) + 1
      // Drops the cents before adding 0.99, so a draw of 95.4 becomes 95.99. It is drawn ahead of
      // the row because the cost is worked out from it.
      const unitPrice = round2(Math.floor(rng.triangular(price[0], price[1], price[2])) + 0.99)
      // At a margin of 0.6, a price of 95.99 gives a cost of 38.40. `demand` and `returns` travel
      // with the row although the Products table has no column for them.
      return {
        ProductID: index + 1,
        SKU: `RP-${name.slice(0, 3).toUpperCase()}-${1001 + index}`,
        ProductName: `${brand} ${pickInTurn(products, at)}${edition > 1 ? ` Edition ${edition}` : ''}`,
        Category: name,
        Brand: brand,
        UnitPrice: unitPrice,
        UnitCost: round2(unitPrice * (1 - rng.float(margin[0], margin[1], 3))),
        StockOnHand: rng.int(35, 380),
        demand,
        returns,
      }
    },
  )
