/*
 * Reads the GET routes as members with the rights of each role, limited to one shop, and gathers
 * hidden figures and traces of other shops from the answers. Figures are recognised by the field
 * names of non-zero numbers, other shops by waybill numbers and shop ids. The last test takes the
 * same walk as the owner with everything forbidden, which proves that each sign can be found at
 * all.
 */
import { expect, test } from 'vitest'
import { DEFAULT_ACTIONS, MEMBER_SECTIONS } from '@/core/access'
import { ROLE_PRESETS } from '@/core/roles'
import type { FinanceField } from '@/core/session'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { storeOf } from '../core/facts'
import { ROUTES } from '../modules'
import { startTestService } from '../testService'
import { isOfOthers, shipFromFirst } from './routeAddresses'

// Every ready role, kept to one ФОП, reads every route: a new route or role is covered by being there.

const { records, askAs, addMember } = startTestService()
const OWN_SHOP = 2

/** The names under which answers carry each figure. */
const FIGURES: Record<FinanceField, RegExp> = {
  revenue: /revenue/,
  profit: /profit|margin/,
  commission: /commission/,
  cogs: /cogs|cost_price|unit_cost|avg_cost|total_cost|unit_price|debt$/,
  ltv: /ltv|total_spent/,
}
/** The right to the finance page says itself that it spans all ФОПи. */
const SPANS_ALL_SHOPS = 'finance'

// This has to come before the orders are read and split into own and foreign ones below.
records.change((open) => shipFromFirst(storeOf(open, DEMO_ACCOUNTS.owner)))
/**
 * Orders without a waybill must go, because an empty text would be found in every answer.
 */
const orders = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).order.all()).filter(({ ttn }) => ttn)
const own = orders.findLast(({ shop_id }) => shop_id === OWN_SHOP)
/**
 * Foreign means neither sold nor fulfilled by the own shop. The last 200 are enough and keep the
 * text search short.
 */
const foreign = orders
  .filter(({ shop_id, fulfill_shop_id }) => shop_id !== OWN_SHOP && fulfill_shop_id !== OWN_SHOP)
  .slice(-200)

function addressesOf(url: string): string[] {
  // The same key fills all placeholders of a url. Five keys, each with and without the query, give
  // ten addresses; a url without a key gives two.
  const keys = url.includes(':') ? [1, 2, own?.id, foreign.at(-1)?.id, foreign.at(-1)?.customer_id] : ['']
  const query = new URLSearchParams({ marketplace: 'all', sku: own?.lines[0]?.sku ?? '' })
  return keys.map((key) => url.replace(/:\w+|\*/g, String(key))).flatMap((path) => [path, `${path}?${query}`])
}

/** The names of all fields that hold a number other than 0, however deep. */
function filledNames(value: unknown): string[] {
  // `{ total: { profit: 5, cogs: 0 } }` gives only `profit`: a zero passes as hidden. Numbers
  // directly inside an array go by their index, which matches no figure.
  if (typeof value !== 'object' || value === null) return []
  return Object.entries(value).flatMap(([name, part]) =>
    typeof part === 'number' && part !== 0 ? [name] : filledNames(part),
  )
}

/**
 * Presets without rights of their own are left out. The added role has every section but hides all
 * figures, so routes that the presets may not open are read too.
 */
const ROLES = [
  ...ROLE_PRESETS.flatMap(({ key, rights }) => (rights ? [{ key, rights }] : [])),
  {
    key: 'everything but figures',
    rights: {
      sections: [...MEMBER_SECTIONS],
      actions: [...DEFAULT_ACTIONS, 'settings' as const],
      hidden_fields: Object.keys(FIGURES) as FinanceField[],
      bank: false,
    },
  },
]

/** What this person reads, though these rights would forbid it. */
async function leaksTo(person: string, rights: { hidden_fields: FinanceField[]; actions: string[] }) {
  const ask = askAs(person)
  const leaks = new Set<string>()
  for (const { method, url, isPublic, rights: needed } of ROUTES) {
    if (method !== 'GET' || isPublic) continue
    for (const address of addressesOf(url)) {
      const { body, text } = await ask(`GET ${address}`)
      for (const name of new Set(filledNames(body)))
        if (rights.hidden_fields.some((hidden) => FIGURES[hidden].test(name))) leaks.add(`${url}: ${name}`)
      // Both are needed: the route must ask for the finance right and the role must have it.
      // Hidden figures are checked regardless.
      const maySpan = needed.includes(SPANS_ALL_SHOPS) && rights.actions.includes(SPANS_ALL_SHOPS)
      if (!maySpan && foreign.some(({ ttn }) => text.includes(ttn))) leaks.add(`${url}: a waybill of another ФОП`)
      if (!maySpan && isOfOthers(body, OWN_SHOP)) leaks.add(`${url}: a record of another ФОП`)
    }
  }
  return [...leaks]
}

const PATIENCE = 120_000

test.each(ROLES)(
  'the role $key reads no hidden figure and no waybill of another ФОП',
  async ({ key, rights }) => {
    // The own shop stands after the spread, so it wins over any shops that the role itself names.
    addMember(`role-${key}`, { ...rights, shops: [OWN_SHOP] })
    expect(await leaksTo(`role-${key}`, rights)).toEqual([])
  },
  PATIENCE,
)

test(
  'the walk finds each of them in the answers to the owner',
  async () => {
    // With no actions given, the finance routes are not excused here and their foreign waybills
    // count as found.
    const found = await leaksTo('owner', { hidden_fields: Object.keys(FIGURES) as FinanceField[], actions: [] })
    // The part after the colon and space names the leak: `/api/orders/:id: profit` gives `profit`,
    // as the colon of the key has no space after it.
    const told = found.map((leak) => leak.split(': ')[1]).join()
    for (const sign of [...Object.values(FIGURES), /waybill/, /record/]) expect(told).toMatch(sign)
  },
  PATIENCE,
)
