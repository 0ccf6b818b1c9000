import { COMMON_SMS_SENDER, SMS_PROVIDERS, STANDARD_TTN_SMS, smsProviderOf } from '@/conversations/connections'
import { normalizePhoneUa } from '@/core/format'
import { withName } from '@/core/greeting'
import { calledName } from '@/core/personName'
import { gapIn } from '@/core/spelling'
import { isReplaying } from '../core/events'
import { commonBeside, type Store } from '../core/facts'
import { sendOut } from '../core/outbox'
import { playsIn } from '../core/played'
import { refuse } from '../core/refusal'
import type { OrderFacts } from '../orders/orderFacts'
import { isKeyEnded } from '../shops/endedKeys'
import type { ShopFacts } from '../shops/shopFacts'

interface SmsFacts {
  id: number
  shop_id: number
  /** "+380…". */
  phone: string
  text: string
  /** The key of the order that it is about. */
  order: number | null
  /** The waybill that it told of by itself. */
  ttn: string | null
  /** The provider has handed it over in Viber, so no SMS was needed. */
  via_viber?: boolean
  sent_at: string
}
declare module '../core/facts' {
  interface Facts {
    sms: SmsFacts
  }
}

type NewSms = Pick<SmsFacts, 'shop_id' | 'phone' | 'text'> &
  Partial<Pick<SmsFacts, 'order' | 'ttn'>> & { isViberFirst?: boolean }

/** The one way of an SMS to a buyer; it can be read at /outbox. It refuses before it writes. */
export function sendSms(
  store: Store,
  { shop_id, text, order = null, ttn = null, isViberFirst = false, ...to }: NewSms,
  at: string,
): SmsFacts {
  const shop = store.shop.get(shop_id)
  if (!shop?.secrets.sms_api_token) return refuse(400, 'SMS-провайдера не підключено: Налаштування → ФОПи → SMS')
  const phone = normalizePhoneUa(to.phone) || refuse(400, 'У покупця немає номера телефону')
  const provider = SMS_PROVIDERS[smsProviderOf(shop.sms_provider)].name
  if (isKeyEnded(store, shop, 'sms_api_token')) refuse(400, `${provider}: на балансі немає коштів`)
  if (playsIn('refused', text)) refuse(400, `${provider} не прийняв повідомлення`)
  // The played Viber knows no phone that ends in 0.
  const via_viber = isViberFirst && !phone.endsWith('0')
  const subject = `${via_viber ? 'Viber' : 'SMS'} · ${shop.sms_sender_name || COMMON_SMS_SENDER}`
  if (!isReplaying(store)) sendOut(commonBeside(store), new Date(at), { kind: 'sms', to: phone, subject, text })
  return store.sms.put({ id: store.sms.nextId(), shop_id, phone, text, order, ttn, via_viber, sent_at: at })
}

/** What tells a buyer his waybill's number. */
export function waybillText(
  shop: Pick<ShopFacts, 'sms_ttn_template'>,
  order: Pick<OrderFacts, 'ttn' | 'client_first_name' | 'client_last_name'>,
): string {
  const filled = (template: string) =>
    withName(
      template.replaceAll('{ttn}', () => order.ttn),
      'name',
      calledName(order),
    )
  const own = filled(shop.sms_ttn_template || STANDARD_TTN_SMS)
  // An old template may name what only other texts know.
  return gapIn(own) ? filled(STANDARD_TTN_SMS) : own
}
