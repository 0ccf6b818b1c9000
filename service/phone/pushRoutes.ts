import { pushPhones, sendPush } from '../automations/alerts'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'

declare module '../core/facts' {
  interface CommonFacts {
    /** By a phone's token: the account whose store has it. */
    pushAccount: { id: string; account: number }
  }
}

const TOKEN = field.filled(500)
const ownPhones = ({ store, user }: RouteCall) => pushPhones(store).filter((phone) => phone.user === user.id)

export default [
  route(
    'POST /api/push/devices',
    { right: 'member', body: { token: TOKEN, platform: field.text(20).default('ios') } },
    ({ body: { token, platform }, store, common, storeOf, session, user }) => {
      if (session.acting_operator) refuse(403, 'Телефон може зареєструвати лише сам користувач')
      // The last user may have left without signing out: his orders must not ring for the next one.
      const last = common.pushAccount.get(token)
      if (last && last.account !== session.account) storeOf(last.account).pushDevice.remove(token)
      common.pushAccount.put({ id: token, account: session.account })
      store.pushDevice.put({ id: token, user: user.id, session: session.id, platform })
    },
  ),

  route('DELETE /api/push/devices', { right: 'member', body: { token: TOKEN } }, ({ body, store, common, user }) => {
    if (store.pushDevice.get(body.token)?.user !== user.id) return
    store.pushDevice.remove(body.token)
    common.pushAccount.remove(body.token)
  }),

  route('GET /api/push/status', { right: 'member' }, (call) => ({ configured: true, devices: ownPhones(call).length })),

  route('POST /api/push/test', { right: 'member' }, (call) => {
    const phones = ownPhones(call)
    if (phones.length === 0) return { ok: false, message: 'Телефон ще не зареєстровано для сповіщень' }
    const ok = sendPush(call.store, { rights: [], text: 'Тестове сповіщення: усе працює.' }, call.at, phones) > 0
    const message = ok ? 'Тестове сповіщення надіслано' : 'Служба сповіщень не прийняла цей телефон'
    return playedAnswer({ ok, message }, ...phones.map(({ id }) => id))
  }),
]
