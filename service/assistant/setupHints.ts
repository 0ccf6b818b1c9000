import { hasRight } from '@/core/access'
import type { SetupHint } from '@/core/hints'
import type { ShopRecord } from '@/core/shop'
import type { RouteCall } from '../core/route'
import { productHints } from '../products/productHints'
import { stockHints } from '../stock/stockHints'
import { hasBank, shopRecordsOf } from './steps'

interface Connection extends Omit<SetupHint, 'dismissable' | 'cta_action'> {
  /** The card of the shop editor where it is made. */
  card?: string
  /** One shop that has it is enough. */
  has: (shop: ShopRecord) => boolean
  /** Which shops need it; else all. */
  isFor?: (shop: ShopRecord) => boolean
}

const CONNECTIONS: Connection[] = [
  {
    id: 'no_np',
    section: 'orders',
    severity: 'warning',
    title: 'Нову Пошту не підключено',
    description: 'додайте ключ — і ТТН виписуватиметься із замовлення',
    cta_label: 'Додати ключ',
    card: 'np',
    has: (shop) => shop.has_np || shop.has_ukrposhta || shop.has_meest,
  },
  {
    id: 'no_np_sender',
    section: 'orders',
    severity: 'warning',
    title: 'Не обрано відправника Нової Пошти',
    description: 'без нього накладна не створиться',
    cta_label: 'Обрати',
    card: 'np',
    has: (shop) => shop.has_np_sender,
    isFor: (shop) => shop.has_np,
  },
  {
    id: 'no_bank',
    section: 'overview',
    severity: 'info',
    title: 'Банк не підключено',
    description: 'з monobank чи NovaPay оплати самі знаходять свої замовлення',
    cta_label: 'Підключити банк',
    card: 'bank',
    has: hasBank,
  },
  {
    id: 'no_messenger',
    section: 'chats',
    severity: 'info',
    title: 'Месенджери не підключено',
    description: 'Telegram, Viber та Instagram можуть бути в цьому ж вікні',
    cta_label: 'Підключити',
    has: (shop) => shop.has_telegram_bot || shop.has_viber_bot || shop.has_ig,
  },
  {
    id: 'no_sms',
    section: 'customers',
    severity: 'info',
    title: 'SMS не підключено',
    description: 'без цього розсилка покупцям не піде',
    cta_label: 'Підключити',
    has: (shop) => shop.has_sms,
  },
]

function connectionHints({ store, isShopShown }: RouteCall): SetupHint[] {
  const shops = shopRecordsOf(store)
  return CONNECTIONS.flatMap(({ has, isFor = () => true, card, ...hint }) => {
    const needing = shops.filter(isFor)
    const shown = needing.find(({ id }) => isShopShown(id))
    if (!shown || needing.some(has)) return []
    const cta_action = ['open_shop', shown.id, ...(card ? [card] : [])].join(':')
    return [{ ...hint, cta_action, dismissable: true }]
  })
}

/** Only what this person could mend or look at. */
export const setupHintsOf = (call: RouteCall): SetupHint[] => [
  ...(hasRight(call.user, 'settings') ? connectionHints(call) : []),
  ...(hasRight(call.user, 'stock') ? stockHints(call.store, call.now) : []),
  ...(hasRight(call.user, 'products') && hasRight(call.user, 'prices') ? productHints(call) : []),
]
