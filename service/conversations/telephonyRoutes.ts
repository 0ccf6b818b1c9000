/*
 * Serves the settings of a shop's telephony at Binotel, Stream Telecom and E-chat, and hands a
 * person the account of their browser softphone. A provider counts as connected while the shop
 * holds its key, so connecting and disconnecting write to the shop, while number, hook and
 * extensions live in a separate pbx record. Routes that need a working line go through
 * connectedPbx, which answers 409 without a key. Connecting goes through connect, which stores the
 * key first and the pbx record after it.
 */
import type {
  BinotelEmployeeList,
  BinotelSettings,
  EchatExtensionList,
  SoftphoneAccount,
  StreamTelecomStatus,
  TelephonyStatus,
} from '@/conversations/connections'
import { mayUseShop } from '@/core/access'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { randomCode, seal, unseal } from '../core/secrets'
import { KEY } from '../shops/keyChecks'
import { askedShop, withSecrets } from '../shops/shopFacts'
import { phoneDigits, withKey } from './messengerRoutes'
import { fetchPastCalls } from './pastCalls'
import { SIP_PATH, sipDomain } from './softphoneLines'
import { connectedPbxs, hasProvider, type PbxFacts, PROVIDER_KEYS, type Provider, pbxOf } from './telephonyFacts'

const SETTINGS = { right: 'settings' } as const
/**
 * An empty string passes the pattern too; that is how a person clears their extension.
 */
const EXTENSION = field.maybe(field.text(20).refine((typed) => /^\d*$/.test(typed), 'Тут мають бути лише цифри'))
const NUMBER = field.text(40).default('')

function connectedPbx(call: RouteCall, provider: Provider): PbxFacts {
  const shop = askedShop(call)
  return hasProvider(shop, provider) ? pbxOf(call.store, shop.id, provider) : refuse(409, 'Телефонію не підключено')
}
const hookAddress = ({ origin }: RouteCall, { provider, hook }: PbxFacts) => `${origin}/api/${provider}/webhook/${hook}`

/**
 * Does not refuse an unconnected provider as connectedPbx does, since the page has to show that
 * state as well. pbxOf then supplies either the stored record or its defaults.
 */
function statusOf(call: RouteCall, provider: Provider): TelephonyStatus {
  const shop = askedShop(call)
  const { number, last_event_at, user_ext } = pbxOf(call.store, shop.id, provider)
  const my_ext = user_ext[call.user.id] ?? null
  return { connected: hasProvider(shop, provider), number, last_event_at, last_error: null, my_ext }
}
/**
 * While nothing is stored, pbxOf makes up a new random hook at each call, so the put here is what
 * fixes the webhook address. Connecting again finds the stored record and keeps its hook and
 * extensions. An empty number leaves the stored one as it was.
 */
function connect(call: RouteCall, provider: Provider, key: string, number: string) {
  const { id } = call.store.shop.put(withKey(askedShop(call), PROVIDER_KEYS[provider], key))
  const pbx = pbxOf(call.store, id, provider)
  return call.store.pbx.put({ ...pbx, number: number ? phoneDigits(number) : pbx.number })
}
/**
 * Only the caller's own entry changes; the spread keeps those of the others. An empty or missing
 * extension is stored as null.
 */
function setOwnExtension(call: RouteCall, provider: Provider, extension: string | null = null) {
  const pbx = connectedPbx(call, provider)
  call.store.pbx.put({ ...pbx, user_ext: { ...pbx.user_ext, [call.user.id]: extension || null } })
}

const binotelSettings = (call: RouteCall, pbx: PbxFacts): BinotelSettings => ({
  webhook_url: hookAddress(call, pbx),
  synced_at: pbx.last_event_at?.slice(0, 19) ?? null,
  missed_alerts: pbx.missed_alerts,
  auto_ai: pbx.auto_ai,
  user_ext: pbx.user_ext,
})
const BINOTEL_LINES = [
  { internal_number: '901', name: 'Офіс' },
  { internal_number: '902', name: 'Продажі' },
  { internal_number: '903', name: 'Склад' },
]
/**
 * The body is spread over the stored record, so a user_ext that is sent replaces the whole map. To
 * change one person, the client has to send the others along.
 */
const BINOTEL_CHANGE = {
  missed_alerts: field.flag().optional(),
  auto_ai: field.flag().optional(),
  user_ext: field.record(EXTENSION.default(null), 200).optional(),
}

const binotel = [
  route('GET /api/binotel/shops/:id', SETTINGS, (call) => binotelSettings(call, connectedPbx(call, 'binotel'))),
  route('GET /api/binotel/shops/:id/employees', { right: 'owner' }, (call): BinotelEmployeeList => {
    // Called only for its refusal: without a connected Binotel the route ends here with 409.
    connectedPbx(call, 'binotel')
    const people = call.common.account.where('owner', call.session.account).toSorted((one, other) => one.id - other.id)
    // Somebody without a full name is listed by email.
    const team = people.map(({ id, full_name, email, is_sub }) => ({ id, name: full_name || email, is_owner: !is_sub }))
    return { team, items: BINOTEL_LINES, error: null }
  }),
  route('POST /api/binotel/shops/:id/setup', { ...SETTINGS, body: { key: KEY, secret: KEY } }, (call) => {
    const { key, secret } = call.body
    if (!key || !secret) refuse(400, 'Вкажіть API Key і API Secret від Binotel')
    // Binotel has two keys, but only the secret makes it count as connected. This one is stored
    // first, and connect then asks for the shop again and adds the secret.
    call.store.shop.put(withKey(askedShop(call), 'binotel_key', key))
    // The empty number keeps the one that is stored. fetchPastCalls does nothing if the shop
    // already has calls from this provider, so a second setup does not double them.
    fetchPastCalls(call.store, connect(call, 'binotel', secret, ''), call.now)
    // The record is read again, because fetchPastCalls may have set last_event_at after connect
    // returned.
    return playedAnswer(binotelSettings(call, connectedPbx(call, 'binotel')), call.body)
  }),
  route('PATCH /api/binotel/shops/:id', { ...SETTINGS, body: BINOTEL_CHANGE }, (call) =>
    binotelSettings(call, call.store.pbx.put({ ...connectedPbx(call, 'binotel'), ...call.body })),
  ),
  route('DELETE /api/binotel/shops/:id', SETTINGS, (call) => {
    // Both keys go, but the pbx record stays, so connecting again brings back the same webhook
    // address, flags and extensions.
    call.store.shop.put(withSecrets(askedShop(call), { binotel_key: null, binotel_secret: null }))
  }),
]

const stream = [
  route('GET /api/stream-telecom/shops/:id', SETTINGS, (call): StreamTelecomStatus => {
    const status = statusOf(call, 'stream')
    // The address is asked for only when connected, since connectedPbx would otherwise turn this
    // status request into a 409.
    return { ...status, webhook_url: status.connected ? hookAddress(call, connectedPbx(call, 'stream')) : null }
  }),
  route('POST /api/stream-telecom/shops/:id', { ...SETTINGS, body: { api_key: KEY, number: NUMBER } }, (call) => {
    connect(call, 'stream', call.body.api_key, call.body.number)
    return playedAnswer({ ok: true }, call.body)
  }),
  route(
    'PATCH /api/stream-telecom/shops/:id/my-ext',
    { right: ['calls', 'settings'], body: { line: EXTENSION } },
    (call) => setOwnExtension(call, 'stream', call.body.line),
  ),
  route('DELETE /api/stream-telecom/shops/:id', SETTINGS, (call) => {
    call.store.shop.put(withSecrets(askedShop(call), { stream_key: null }))
  }),
]

/** The handset that every played account at E-chat begins with. */
const ZOIPER = { extension: '100', name: 'Zoiper' }
/**
 * The built-in handset comes first, followed by the browser handsets that people have created in
 * this shop. Both the list of extensions and the check of a chosen one use it.
 */
const handsetsOf = ({ store }: RouteCall, { shop_id }: PbxFacts) => [
  ZOIPER,
  ...store.softphone.where('shop_id', shop_id).map(({ extension }) => ({ extension, name: 'Kordyx — браузер' })),
]

const echat = [
  route('GET /api/echat-voip/shops/:id', SETTINGS, (call) => statusOf(call, 'echat')),
  route('GET /api/echat-voip/shops/:id/extensions', SETTINGS, (call): EchatExtensionList => {
    const pbx = connectedPbx(call, 'echat')
    return { items: handsetsOf(call, pbx), my_ext: pbx.user_ext[call.user.id] ?? null }
  }),
  route('POST /api/echat-voip/shops/:id', { ...SETTINGS, body: { api_key: KEY, number: NUMBER } }, (call) => {
    // The number is checked while the arguments are evaluated, so a request without one is refused
    // before connect writes the key.
    connect(call, 'echat', call.body.api_key, call.body.number || refuse(400, 'Вкажіть номер Viber-телефонії'))
    return playedAnswer({ ok: true }, call.body)
  }),
  route(
    'PATCH /api/echat-voip/shops/:id/my-ext',
    { right: ['calls', 'settings'], body: { extension: EXTENSION } },
    (call) => {
      const { extension } = call.body
      // "100" is known in every connected shop, "1007" only if the person with id 7 has a browser
      // handset in this one. An empty value skips the refusal and clears the choice.
      const isKnown = handsetsOf(call, connectedPbx(call, 'echat')).some((one) => one.extension === extension)
      if (extension && !isKnown) refuse(404, 'Такої SIP-трубки в E-chat немає')
      setOwnExtension(call, 'echat', extension)
    },
  ),
  route('DELETE /api/echat-voip/shops/:id', SETTINGS, (call) => {
    const shop = call.store.shop.put(withSecrets(askedShop(call), { echat_voip_key: null }))
    // The browser handsets belong to this connection and go with it; a person has to create theirs
    // anew afterwards.
    for (const { id } of call.store.softphone.where('shop_id', shop.id)) call.store.softphone.remove(id)
  }),
  route(
    'POST /api/echat-voip/softphone',
    { right: ['calls', 'settings'], body: { create: field.flag().default(false) } },
    ({ store, user, body, session, shopId, origin }): SoftphoneAccount => {
      // Keeps the E-chat lines of the shops that this person may use. They come ordered by shop
      // id, so when the current shop is not among them, the lowest id is taken.
      const usable = connectedPbxs(store).filter((one) => one.provider === 'echat' && mayUseShop(user, one.shop_id))
      const pbx = usable.find(({ shop_id }) => shop_id === shopId) ?? usable[0]
      if (!pbx) return { available: false, enabled: false }
      // Keyed by the person's id, so each person has at most one handset. The extension follows
      // from the same id: person 7 gets 1007.
      const fresh = {
        id: user.id,
        shop_id: pbx.shop_id,
        extension: String(1000 + user.id),
        password: seal(randomCode()),
      }
      // An existing handset is returned with its password unchanged, even when create is set.
      // Without create nothing is written, so the page can ask for the state alone.
      const handset = store.softphone.get(user.id) ?? (body.create ? store.softphone.put(fresh) : null)
      if (!handset) return { available: true, enabled: false }
      return {
        available: true,
        enabled: true,
        ws_url: origin.replace(/^http/, 'ws') + SIP_PATH,
        extension: handset.extension,
        domain: sipDomain(session.account),
        password: unseal(handset.password),
      }
    },
  ),
]

export default [...binotel, ...stream, ...echat]
