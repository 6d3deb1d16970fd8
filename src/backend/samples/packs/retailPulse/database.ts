/*
 * Generates the rows of the retail sample database from a seeded random source. Stores, products
 * and customers come first, orders draw from all three, and order lines are then flattened into
 * items from which returns are picked. One generator runs through every step, so adding, removing
 * or reordering a draw changes the rows made after it. Amounts are rounded to cents at each step,
 * and a final SQL statement sets the stock from the orders generated.
 */
import { addDaysIso, createDaySampler, generateDailyDates } from '@/backend/samples/kit/days'
import { US_STATES_GEO } from '@/backend/samples/kit/hubs'
import { byWeight, jitterCoord, type Prng, round2, weighBy, weighted } from '@/backend/samples/kit/prng'
import { makeRows, seedFrom } from '@/backend/samples/kit/rows'
import { drawCommerceName } from '@/backend/samples/packs/people'
import { generateRetailProducts, RETAIL_SEED } from './products'
import { SCHEMA } from './schema'

const STORE_FORMATS = weighted({ Flagship: 25, Urban: 35, Outlet: 22, 'Online Hub': 18 })

/**
 * Lower and upper bounds for the floor area of each format. The const assertion keeps them as
 * pairs, so makeStores can destructure both numbers.
 */
const SQUARE_FEET = {
  Flagship: [18_000, 32_000],
  Urban: [6500, 14_500],
  Outlet: [6500, 14_500],
  'Online Hub': [24_000, 42_000],
} as const

/**
 * Makes one store per hub, numbered by place. Stores in the West and Northeast get a quarter more
 * weight, 8 becoming 10, which brings them more orders in makeOrders.
 */
const makeStores = (rng: Prng) =>
  US_STATES_GEO.map(({ city, state, region, lat, lon, weight }, index) => {
    // Places 0, 8, 16 and so on are online hubs without a draw, so that format exists whatever the
    // seed. The other stores can still draw it.
    const format = index % 8 === 0 ? 'Online Hub' : rng.pickWeighted(STORE_FORMATS)
    const [least, most] = SQUARE_FEET[format]
    return {
      StoreID: index + 1,
      StoreName: `RetailPulse ${city} ${format}`,
      StoreFormat: format,
      City: city,
      State: state,
      Region: region,
      SqFt: rng.int(least, most),
      Latitude: jitterCoord(rng, lat, 0.04),
      Longitude: jitterCoord(rng, lon, 0.04),
      weight: weight * (region === 'West' || region === 'Northeast' ? 1.25 : 1),
    }
  })

const HOME_HUBS = byWeight(US_STATES_GEO)
const SEGMENTS = weighted({
  'VIP Loyalty': 22,
  'Frequent Shopper': 34,
  'Seasonal Buyer': 28,
  'New Digital': 16,
})
/**
 * The tier follows from the segment and isn't drawn, so the two cannot contradict each other. A
 * new segment needs an entry here.
 */
const LOYALTY_TIERS = {
  'VIP Loyalty': 'Platinum',
  'Frequent Shopper': 'Gold',
  'Seasonal Buyer': 'Silver',
  'New Digital': 'Guest',
}
const SIGNUP_DAYS = generateDailyDates('2022-06-01', '2026-09-30')

const makeCustomers = (rng: Prng) =>
  makeRows(380, (id) => {
    // City and state come from one drawn hub, which keeps the pair consistent.
    const { city, state } = rng.pickWeighted(HOME_HUBS)
    const segment = rng.pickWeighted(SEGMENTS)
    return {
      CustomerID: id,
      FullName: drawCommerceName(rng),
      Segment: segment,
      LoyaltyTier: LOYALTY_TIERS[segment],
      City: city,
      State: state,
      SignupDate: rng.pick(SIGNUP_DAYS),
    }
  })

/** The peaks are each year's Black Friday and Cyber Monday. */
const drawOrderDate = createDaySampler({
  weekdayWeights: [1.15, 0.88, 0.92, 0.96, 1.02, 1.25, 1.32],
  monthlyWeights: [0.78, 0.8, 0.92, 0.95, 1.02, 1.04, 0.98, 1.08, 1.05, 1.12, 1.55, 1.72],
  growthBias: 0.42,
  peakDates: {
    '2024-11-29': 4.2,
    '2024-12-02': 3.6,
    '2025-11-28': 4.8,
    '2025-12-01': 4,
    '2026-11-27': 5.2,
    '2026-11-30': 4.4,
  },
})

const CHANNELS = weighted({ Web: 39, 'Mobile App': 29, 'In-Store': 21, BOPIS: 11 })
const ORDER_STATUSES = weighted({ Fulfilled: 82, Processing: 7, Returned: 6, Cancelled: 5 })
/**
 * The three nulls set the odds: three orders in seven carry no code, and each code gets one in
 * seven. Every code listed needs a rate in DISCOUNTS.
 */
const PROMO_CODES = [null, null, null, 'SAVE10', 'HOLIDAY15', 'VIP20', 'APP10'] as const
const DISCOUNTS = { SAVE10: 0.1, HOLIDAY15: 0.15, VIP20: 0.2, APP10: 0.1 }

type Product = ReturnType<typeof generateRetailProducts>[number]

/**
 * Prices one order line. Three units at 19.99 make 59.97; a 10% discount rounds to 6.00 and leaves
 * 53.97. At a unit cost of 12 the margin is 17.97. At a cost of 18 it would be -0.03, and the
 * floor lifts it to 2, so no line shows a loss. The product and the undiscounted subtotal are
 * carried along for the later steps.
 */
const makeLine = (product: Product, quantity: number, discount: number) => {
  const subtotal = round2(product.UnitPrice * quantity)
  const total = round2(subtotal - round2(subtotal * discount))
  return {
    ProductID: product.ProductID,
    Quantity: quantity,
    UnitPrice: product.UnitPrice,
    GrossMargin: Math.max(2, round2(total - product.UnitCost * quantity)),
    LineTotal: total,
    product,
    subtotal,
  }
}

const makeOrders = (
  rng: Prng,
  customers: ReturnType<typeof makeCustomers>,
  stores: ReturnType<typeof makeStores>,
  products: Product[],
) => {
  const busyStores = byWeight(stores)
  const wantedProducts = weighBy(products, ({ demand }) => demand)
  return makeRows(1550, (id) => {
    const { CustomerID, Segment } = rng.pick(customers)
    // Used for both the number of lines and the quantity per line. VIP customers draw up to three
    // whatever chance is passed; for others the chance decides between one and two.
    const drawCount = (chanceOfTwo: number) =>
      Segment === 'VIP Loyalty' ? rng.int(1, 3) : rng.chance(chanceOfTwo) ? 2 : 1
    const { StoreID } = rng.pickWeighted(busyStores)
    const day = drawOrderDate(rng)
    const channel = rng.pickWeighted(CHANNELS)
    const code = rng.pick(PROMO_CODES)
    const status = rng.pickWeighted(ORDER_STATUSES)
    const discount = code ? DISCOUNTS[code] : 0
    // Web orders are likelier to get a second line. Products are drawn independently, so one order
    // can hold the same product twice.
    const lines = makeRows(drawCount(channel === 'Web' ? 0.5 : 0.38), () =>
      makeLine(rng.pickWeighted(wantedProducts), drawCount(0.25), discount),
    )
    const subtotal = lines.reduce((sum, line) => round2(sum + line.subtotal), 0)
    // Computed on the whole order, not summed from the lines, so a cent can differ. Two lines of
    // 10.04 at 10% total 9.04 each, 18.08 together, while the order comes to 20.08 less 2.01, or
    // 18.07.
    const discountAmount = round2(subtotal * discount)
    return {
      OrderID: id,
      CustomerID,
      StoreID,
      OrderDate: day,
      Channel: channel,
      PromoCode: code,
      Subtotal: subtotal,
      DiscountAmount: discountAmount,
      TotalAmount: round2(subtotal - discountAmount),
      OrderStatus: status,
      lines,
    }
  })
}

/**
 * Numbers the items after flattening, so ids run on across orders instead of restarting in each.
 * Every item keeps its order, whose status and date the returns need.
 */
const listItems = (orders: ReturnType<typeof makeOrders>) =>
  orders
    .flatMap((order) => order.lines.map((line) => ({ ...line, OrderID: order.OrderID, order })))
    .map((item, index) => ({ OrderItemID: index + 1, ...item }))

type Item = ReturnType<typeof listItems>[number]

const FASHION_REASONS = weighted({
  'Wrong Size': 58,
  'Changed Mind': 20,
  'Not As Described': 12,
  Defective: 6,
  'Damaged in Transit': 4,
})
const OTHER_REASONS = weighted({
  Defective: 40,
  'Damaged in Transit': 28,
  'Not As Described': 18,
  'Changed Mind': 14,
})

/** No line comes back twice, and none of a cancelled order: the queries join on that. */
const drawReturnedItems = (rng: Prng, items: Item[]): Item[] => {
  const sold = items.filter(({ order }) => order.OrderStatus !== 'Cancelled')
  // Aims for 16% of the sold lines, at most 320: 1,500 lines give 240, and the cap takes hold from
  // 2,000 lines.
  const wanted = Math.min(320, Math.floor(0.16 * sold.length))
  const returned = new Set<Item>()
  // The attempt limit guarantees an end when products have low return chances; the result may then
  // fall short of the wanted number. With nothing sold, wanted is 0 and no pick is made from the
  // empty list.
  for (let attempt = 0; returned.size < wanted && attempt < 3 * sold.length; attempt++) {
    const item = rng.pick(sold)
    if (!returned.has(item) && rng.chance(item.product.returns)) returned.add(item)
  }
  return [...returned]
}

const makeReturns = (rng: Prng, items: Item[]) =>
  drawReturnedItems(rng, items).map(({ OrderItemID, LineTotal, product, order }, index) => {
    const isFashion = product.Category === 'Apparel' || product.Category === 'Footwear'
    const reason = rng.pickWeighted(isFashion ? FASHION_REASONS : OTHER_REASONS)
    // Only these two reasons leave the goods sellable. They refund the full line total, while the
    // others refund 85% to 100% of it: at a factor of 0.9, a line of 80.00 gives back 72.00.
    const isRestockable = reason === 'Wrong Size' || reason === 'Changed Mind'
    return {
      ReturnID: index + 1,
      OrderItemID,
      ReturnDate: addDaysIso(order.OrderDate, rng.int(3, 28)),
      ReturnReason: reason,
      RefundAmount: isRestockable ? LineTotal : round2(LineTotal * rng.float(0.85, 1, 2)),
      Restockable: Number(isRestockable),
    }
  })

/**
 * The correction reads OrderItems and Orders, so it depends on their rows being in place. A
 * product that sold 40 units in that quarter gets 2 + 46 = 48 in stock; one that sold none gets 2,
 * because COALESCE replaces the missing sum.
 */
export const seedRetailDatabase = seedFrom(
  {
    seed: RETAIL_SEED,
    schema: SCHEMA,
    // In stock is what the last holidays sold, and a reserve.
    corrections: `UPDATE Products SET StockOnHand = 2 + (
    SELECT ROUND(1.15 * COALESCE(SUM(Quantity), 0)) FROM OrderItems INNER JOIN Orders USING (OrderID)
    WHERE ProductID = Products.ProductID AND OrderDate BETWEEN '2025-10-01' AND '2025-12-31'
  )`,
  },
  (rng) => {
    // These calls share one generator and must keep their order: orders need the stores, customers
    // and products, and returns need the numbered items.
    const stores = makeStores(rng)
    const products = generateRetailProducts(rng)
    const customers = makeCustomers(rng)
    const orders = makeOrders(rng, customers, stores, products)
    const items = listItems(orders)
    return {
      Stores: stores,
      Products: products,
      Customers: customers,
      Orders: orders,
      OrderItems: items,
      Returns: makeReturns(rng, items),
    }
  },
)
