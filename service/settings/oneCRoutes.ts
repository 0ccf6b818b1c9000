/*
 * Lets the owner see and change how the shop exchanges data with 1C. One record per store holds
 * both the choices and what past exchanges left, and defaults stand in until something is stored.
 * The exchange address is built from the request's origin for each answer and is not kept.
 */
import type { OneCExchangeSettings } from '@/settings/records'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { refuse, route } from '../core/route'

type ExchangeFacts = Omit<OneCExchangeSettings, 'url'> & { id: 'current' }
declare module '../core/facts' {
  interface Facts {
    oneCExchange: ExchangeFacts
  }
}

const NEVER_EXCHANGED: ExchangeFacts = {
  id: 'current',
  stock_enabled: true,
  only_existing: true,
  orders_enabled: true,
  cost_price_type: null,
  price_types: [],
  log: [],
  orders_exported: 0,
  orders_in_1c: 0,
}
const CHOICES = {
  stock_enabled: field.flag().optional(),
  only_existing: field.flag().optional(),
  orders_enabled: field.flag().optional(),
  cost_price_type: field.maybe(field.text(100)),
}

const exchangeOf = (store: Store) => store.oneCExchange.get('current') ?? NEVER_EXCHANGED
const settingsRecord = ({ id: _id, ...settings }: ExchangeFacts, origin: string): OneCExchangeSettings => ({
  ...settings,
  url: `${origin}/api/1c/exchange`,
})

export default [
  route('GET /api/1c/settings', { right: 'owner' }, ({ store, origin }) => settingsRecord(exchangeOf(store), origin)),
  route('POST /api/1c/settings', { right: 'owner', body: CHOICES }, ({ store, body, origin }) => {
    const known = exchangeOf(store)
    // Null or an empty value passes unchecked. A named type must be among those on record, so
    // before any price types have arrived each name is refused.
    if (body.cost_price_type && !known.price_types.some(({ id }) => id === body.cost_price_type))
      refuse(422, 'Такого типу ціни 1С не передавала')
    return settingsRecord(store.oneCExchange.put({ ...known, ...body }), origin)
  }),
]
