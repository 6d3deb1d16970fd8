/*
 * Generates the product list from running numbers, taking categories in turn and moving to the
 * next base name after each full round of them.
 */
import { namesOf } from '@/backend/samples/kit/names'
import { pickInTurn, roundTo } from '@/backend/samples/kit/prng'
import { CATEGORIES, PRODUCT_BASES } from './vocabulary'

const SAMPLE_PRODUCT_COUNT = 50

const makeProduct = (id: number) => {
  const category = pickInTurn(CATEGORIES, id - 1)
  const baseName = pickInTurn(namesOf(PRODUCT_BASES[category]), Math.floor((id - 1) / CATEGORIES.length))
  // Product 13 costs 59 + 559 % 520 + 0.99 = 98.99. The stock set below is provisional: seeding
  // replaces it once orders exist.
  const price = roundTo(59 + ((43 * id) % 520) + 0.99, 2)
  return {
    ProductID: id,
    SKU: `SKU-${category.slice(0, 3).toUpperCase()}-${1000 + id}`,
    ProductName: `${baseName} v${(id % 3) + 1}.${id % 4}`,
    Category: category,
    UnitPrice: price,
    CostPrice: roundTo(price * 0.41, 2),
    InStock: 30 + ((23 * id) % 280),
    Discontinued: id % 24 === 0 ? 1 : 0,
  }
}

export type Product = ReturnType<typeof makeProduct>

export const makeProducts = (): Product[] =>
  Array.from({ length: SAMPLE_PRODUCT_COUNT }, (_, index) => makeProduct(index + 1))
