/*
 * Plays the consent step that connects a shop to OLX. The start route needs a signed-in user with
 * the settings right and returns the address of a consent page carrying a one-time code and the
 * shop id. The two later routes are public, so the code alone tells whose request it is, and both
 * values are escaped when they are written into the form.
 */
import { escapeHtml } from '@/core/format'
import { redirect } from './answers'
import { dropOneTimeCodes, newOneTimeCode, ownerOfCode } from './codes'
import { route } from './route'
import { servicePage } from './servicePage'
import { askedShop } from './shopFacts'

const MINUTES = 15

/** OLX's own page asks the seller for consent, and leads back; here a page of this service stands in its place. */
export default [
  route(
    'GET /api/olx/oauth/start',
    (call) => {
      const { common, user, now, origin, query } = call
      // The shop is looked up before a code is made, so the address carries the id of a shop that
      // was found, not the raw query value.
      const shop = askedShop(call, query.shop_id)
      const code = newOneTimeCode(common, 'olx-consent', user.id, now, MINUTES)
      return { url: `${origin}/api/olx/oauth/consent?${new URLSearchParams({ code, shop: String(shop.id) })}` }
    },
    { right: 'settings' },
  ),
  route(
    'GET /api/olx/oauth/consent',
    ({ query: { code = '', shop = '' } }) =>
      servicePage(
        'Дозволити Kordyx доступ до OLX?',
        `<p class="quiet">Ця сторінка стоїть на місці сторінки OLX.</p>
<p>Kordyx бачитиме повідомлення покупців з ваших оголошень і зможе на них відповідати.</p>
<form method="post" action="/api/olx/oauth/allow"><input type="hidden" name="code" value="${escapeHtml(code)}"><input type="hidden" name="shop" value="${escapeHtml(shop)}"><button>Дозволити</button></form>
<p><a href="/">Не зараз</a></p>`,
      ),
    { isPublic: true },
  ),
  route<{ code?: string; shop?: string }>(
    'POST /api/olx/oauth/allow',
    ({ common, body, now, storeOf }) => {
      // The user comes from the code and the store from that user's owner, so a team member's
      // consent reaches the owner's shops. The shop id from the form is looked up only inside that
      // store.
      const user = ownerOfCode(common, 'olx-consent', body.code, now)
      const store = user && storeOf(user.owner)
      const shop = store?.shop.get(Number(body.shop))
      if (!user || !store || !shop)
        return servicePage('Запит застарів', '<p><a href="/">Поверніться в Kordyx</a> і почніть ще раз.</p>')
      // Codes are dropped only once user, store and shop are all found; a request that fails above
      // leaves them as they were.
      dropOneTimeCodes(common, 'olx-consent', user.id, now)
      store.shop.put({ ...shop, has_olx: true })
      return redirect('/')
    },
    { isPublic: true },
  ),
]
