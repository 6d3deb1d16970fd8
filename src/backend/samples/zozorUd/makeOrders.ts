/*
 * Generates the orders and their items from the order number, the customers and the products, with
 * no random source. For each order the buyer and date come first, because quantities depend on the
 * buyer's segment and the season. The items' rounded totals then add up to the order's amounts, so
 * the two tables agree to the cent.
 */
import { addDaysIso } from '@/backend/samples/kit/days'
import { pickInTurn, roundTo } from '@/backend/samples/kit/prng'
import type { Customer } from './makeCustomers'
import type { Product } from './makeProducts'
import { ORDER_STATUSES, type SEGMENTS } from './vocabulary'

const SAMPLE_ORDER_COUNT = 1600
/** So many of the first orders have a third item. */
const BIG_ORDER_COUNT = 400

const FIRST_DAY = '2024-01-02'
/**
 * Days are counted from FIRST_DAY, so this one is 2026-11-22.
 */
const LAST_ORDER_DAY = 1055
const LAST_SHIPPING_DAY = 1058
const TAX_RATE = 0.0825

/** How much more, or less, a customer of the segment orders. */
const TIER_BOOSTS: Readonly<Record<(typeof SEGMENTS)[number], number>> = {
  Enterprise: 1.55,
  'Mid-Market': 1.15,
  'Public Sector': 1.25,
  SMB: 0.75,
}

/** The end of the year sells more, its beginning less. */
const findSeason = (date: string): number => {
  const month = Number(date.slice(5, 7))
  if (month >= 10) return 1.22
  return month <= 2 ? 0.9 : 1
}

/** The first orders go round all customers twice, so that everyone has some. */
const findBuyer = (orderId: number, customers: readonly Customer[]): Customer =>
  pickInTurn(customers, orderId <= 2 * customers.length ? orderId - 1 : 13 * orderId + 5 * (orderId % 7))

const findDiscount = (count: number): number => {
  // The check for 8 comes first, so a count that both divide, such as 152, gets 10 and not 15.
  if (count % 8 === 0) return 10
  return count % 19 === 0 ? 15 : 0
}

const findNotes = (id: number, status: string, { Segment }: Customer): string | null => {
  // The database's own trigger fills these in.
  if (id % 11 === 0) return null
  if (status === 'Cancelled') return 'Customer requested cancellation'
  return Segment === 'Enterprise' ? 'Enterprise priority fulfillment' : 'Standard fulfillment'
}

const makeOrder = (id: number, customers: readonly Customer[], products: readonly Product[]) => {
  const customer = findBuyer(id, customers)
  const status = pickInTurn(ORDER_STATUSES, id - 1)
  // An exponent below 1 makes the days advance quickly at first and more slowly later, so orders
  // get denser over time. Order 800 falls on day 581, well past the middle of the 1055 days.
  const day = Math.min(LAST_ORDER_DAY, Math.floor((id / SAMPLE_ORDER_COUNT) ** 0.86 * LAST_ORDER_DAY))
  const date = addDaysIso(FIRST_DAY, day)
  // Two to five days after the order, but no later than the last shipping day: order 1599 would
  // ship on day 1054 + 5 = 1059 and is held at 1058.
  const shippingDay = Math.min(LAST_SHIPPING_DAY, day + 2 + (id % 4))

  const items = Array.from({ length: id <= BIG_ORDER_COUNT ? 3 : 2 }, (_, position) => {
    // The step of 13 gives the items of one order different products. With 50 products, order 1
    // takes the indexes 7, 20 and 33, which are products 8, 21 and 34.
    const { ProductID, UnitPrice } = pickInTurn(products, 7 * id + 13 * position)
    const wanted = ((id + 2 * position) % 5) + 1
    const quantity = Math.max(1, Math.round(wanted * findSeason(date) * TIER_BOOSTS[customer.Segment]))
    const discount = findDiscount(id + position)
    const total = roundTo(quantity * UnitPrice * (1 - discount / 100), 2)
    return { OrderID: id, ProductID, Quantity: quantity, UnitPrice, DiscountPct: discount, LineTotal: total }
  })

  const subtotal = roundTo(
    items.reduce((sum, { LineTotal }) => sum + LineTotal, 0),
    2,
  )
  const tax = roundTo(subtotal * TAX_RATE, 2)
  const order = {
    OrderID: id,
    CustomerID: customer.CustomerID,
    OrderDate: date,
    ShippedDate: status === 'Fulfilled' ? addDaysIso(FIRST_DAY, shippingDay) : null,
    Status: status,
    Region: customer.Region,
    Subtotal: subtotal,
    TaxAmount: tax,
    TotalAmount: roundTo(subtotal + tax, 2),
    Notes: findNotes(id, status, customer),
  }
  return { order, items }
}

export const makeOrders = (customers: readonly Customer[], products: readonly Product[]) => {
  const made = Array.from({ length: SAMPLE_ORDER_COUNT }, (_, index) =>
    makeOrder(index + 1, customers, products),
  )
  // Items are numbered only after all orders are joined into one list, so their ids run on without
  // gaps: order 1 has items 1 to 3, and order 401 starts at 1201.
  return {
    orders: made.map(({ order }) => order),
    items: made.flatMap(({ items }) => items).map((item, index) => ({ OrderItemID: index + 1, ...item })),
  }
}
