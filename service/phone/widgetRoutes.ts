import { field } from '../core/fields'
import { findCode, publishCode, withdrawCode } from '../core/publicCodes'
import { refuse, route } from '../core/route'
import { randomCode } from '../core/secrets'

declare module '../core/publicCodes' {
  interface PublicCodes {
    /** The home screen's widget, by its user. It is kept hashed, and is no session. */
    widget: number
  }
}

export default [
  route('POST /api/widget/token', { right: 'member' }, ({ store, session, user }) => {
    if (session.acting_operator) refuse(403, 'Віджет може підключити лише сам користувач')
    return { token: publishCode(store, 'widget', user.id, randomCode(32)) }
  }),

  // The phone sends it while it signs out, so the token is its own key.
  route('POST /api/widget/token/revoke', { right: 'public', body: { token: field.filled(200) } }, (call) => {
    const found = findCode(call.common, 'widget', call.body.token)
    if (found) withdrawCode(call.storeOf(found.account), 'widget', call.body.token)
  }),
]
