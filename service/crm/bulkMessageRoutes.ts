import { mayUseShop } from '@/core/access'
import { sendSms } from '../conversations/sms'
import { logAction } from '../core/actionLog'
import { field } from '../core/fields'
import { playedAnswer, playsIn } from '../core/played'
import { attempt } from '../core/refusal'
import { type RouteCall, refuse, route } from '../core/route'

const MESSAGE = field.object({ phone: field.text(40), text: field.filled(1_000, 'Повідомлення порожнє') })

/** The chosen ФОП when it can send; else the first one of this person's that can. */
function sendingShop({ store, user, shopId }: RouteCall): number {
  const able = store.shop
    .all()
    .filter((shop) => shop.secrets.sms_api_token && mayUseShop(user, shop.id))
    .map(({ id }) => id)
  if (able.length === 0) refuse(400, 'SMS-провайдера не підключено: Налаштування → ФОПи → SMS')
  return able.find((id) => id === shopId) ?? Math.min(...able)
}

export default [
  route(
    'POST /api/sms/bulk-send',
    { right: 'bulk_export', body: { channel: field.oneOf(['sms', 'viber_sms']), messages: field.list(MESSAGE, 500) } },
    (call) => {
      call.need('customers')
      const { channel, messages } = call.body
      const texts = messages.map(({ text }) => text)
      const shop_id = sendingShop(call)
      if (playsIn('refused', ...texts)) refuse(400, 'SMS-сервіс не прийняв розсилку')
      const send = (message: (typeof messages)[number]) =>
        sendSms(call.store, { shop_id, ...message, isViberFirst: channel === 'viber_sms' }, call.at)
      const refusals = messages.flatMap((message) => attempt(() => send(message)).refusal ?? [])
      const sent = messages.length - refusals.length
      // Most often the balance is empty, and a count alone would have the seller try again.
      if (sent === 0 && refusals[0]) refuse(400, refusals[0])
      const way = channel === 'viber_sms' ? 'Viber, інакше SMS' : 'SMS'
      if (sent > 0) logAction(call.store, 'customer', `Розсилка покупцям (${way}): ${sent}`, call.at, shop_id)
      return playedAnswer({ sent, failed: messages.length - sent }, ...texts)
    },
  ),
]
