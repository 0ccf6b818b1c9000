/*
 * Serves a person's avatar, the shop's display preferences and requests to be phoned. Avatars and
 * phone requests go to the common store, beside the person's account, while preferences belong to
 * the seller's own store. Changing the preferences may also hand out order numbers, which is why
 * that route guards their first day.
 */
import type { UiPrefs } from '@/core/session'
import { dayStart, kyivDay } from '../core/days'
import { field } from '../core/fields'
import { removeFile, saveFile } from '../core/files'
import { refuse, route } from '../core/route'
import { changeUiPrefs, uiPrefsOf } from '../core/uiPrefs'
import { numberOrders } from '../orders/orderNumbers'

const PREFERENCES = {
  kopecks: field.flag().optional(),
  order_numbers: field.flag().optional(),
  order_numbers_since: field.day().optional(),
  analytics_since: field.maybe(field.day()),
  orders_default_tab: field.maybe(field.text(60)),
}

export default [
  route('POST /api/profile/avatar', { right: 'member' }, ({ store, common, user, upload, at }) => {
    // A picture in a page is fetched without the session.
    const { url } = saveFile(store, upload.needFile('file'), { accept: ['image'], maxMb: 10, readers: 'public' }, at)
    // The old picture goes only after the new one is saved, so a refused upload leaves the avatar
    // as it was.
    if (user.avatar_url) removeFile(store, user.avatar_url)
    common.account.put({ ...user, avatar_url: url })
    return { url }
  }),

  route('GET /api/me/ui-prefs', { right: 'member' }, ({ store }): UiPrefs => uiPrefsOf(store)),
  route('PUT /api/me/ui-prefs', { right: 'settings', body: PREFERENCES }, ({ store, body, now }): UiPrefs => {
    const since = body.order_numbers_since
    // Sending the stored day again is not a move, so a form that sends all its fields can still be
    // saved after numbers are out.
    const isMoved = since !== undefined && since !== uiPrefsOf(store).order_numbers_since
    // An order may come in between switching the numbers on and choosing their first day.
    const today = dayStart(kyivDay(now))
    // Only a numbered order from before today blocks the move; one numbered today does not.
    if (isMoved && store.order.all().some(({ local_no, date_created }) => local_no !== null && date_created < today))
      refuse(409, 'Номери вже роздано, тож дату змінити не можна')
    const changed = changeUiPrefs(store, body)
    // Must follow changeUiPrefs, so that numbering works from the new day and switch.
    if (isMoved || body.order_numbers) numberOrders(store)
    return changed
  }),

  route(
    'POST /api/auth/callback-request',
    {
      right: 'member',
      body: {
        topic: field.cut(200),
        name: field.filled(120, 'Вкажіть імʼя'),
        phone: field.filled(40, 'Вкажіть телефон'),
      },
    },
    ({ common, user, body, at }) => {
      // Who is asking comes from the session and not from the form. The null `called_at` marks a
      // request as not yet answered.
      common.callbackRequest.put({
        ...body,
        id: common.callbackRequest.nextId(),
        user_id: user.id,
        account_id: user.owner,
        email: user.email,
        created_at: at,
        called_at: null,
        admin_note: null,
      })
    },
  ),
]
