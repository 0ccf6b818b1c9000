import { normalizePhoneUa } from '@/core/format'
import type { MeestBranchRecord, MeestSettingsRecord } from '@/shops/shopsContract'
import { field, fieldsOf } from '../core/fields'
import { PASSWORD } from '../core/password'
import { hasWord, playedAnswer, playsIn } from '../core/played'
import { refuse, route } from '../core/route'
import { findMeestBranches, MEEST_BRANCHES } from '../waybills/meestDirectory'
import { without } from './connectionRoutes'
import { checkSecret, KEY, refusalOf } from './keyChecks'
import { askedShop, inForce, type MeestDetails, shopRecord, UKRPOSHTA_SENDER, withSecrets } from './shopFacts'

const EMPTY: MeestDetails = {
  login: '',
  contract_id: '',
  sender_name: '',
  sender_phone: '',
  sender_branch_id: '',
  sender_branch_label: '',
}

const DETAILS = Object.keys(EMPTY) as (keyof MeestDetails)[]
const MEEST_CHANGE = {
  ...fieldsOf(DETAILS, field.text(500).nullish()),
  shop_id: field.maybe(field.id()),
  password: PASSWORD,
  api_token: KEY,
  disconnect: field.flag().default(false),
}

const meest = [
  route(
    'GET /api/meest/settings',
    { right: 'member', query: { shop_id: field.maybe(field.id()) } },
    (call): MeestSettingsRecord => {
      const shop = inForce(call.store, askedShop(call, call.query.shop_id))
      const known = { ...EMPTY, ...shop.details.meest }
      const { has_meest, has_prom } = shopRecord(shop)
      return {
        connected: has_meest,
        login: known.login,
        has_password: Boolean(shop.secrets.meest_password),
        has_token: Boolean(shop.secrets.meest_api_token),
        contract_id: known.contract_id,
        sender: {
          name: known.sender_name,
          phone: known.sender_phone,
          branch_id: known.sender_branch_id,
          branch_label: known.sender_branch_label,
        },
        ...(has_meest && has_prom && !known.sender_branch_id ? { suggested_branch_id: MEEST_BRANCHES[1]?.id } : {}),
      }
    },
  ),
  route('POST /api/meest/settings', { right: 'settings', body: MEEST_CHANGE }, (call) => {
    const { store, body } = call
    const shop = askedShop(call, body.shop_id)
    const known = { ...EMPTY, ...inForce(store, shop).details.meest }
    if (body.disconnect) {
      const next = without(shop, ['meest_password', 'meest_api_token'])
      store.shop.put({ ...next, details: { ...next.details, meest: { ...known, login: '' } } })
      return { ok: true }
    }
    const next = { ...known }
    for (const name of DETAILS) next[name] = body[name] ?? known[name]
    if (next.sender_phone && !normalizePhoneUa(next.sender_phone)) refuse(400, 'Телефон відправника неповний')
    const secrets = {
      ...(body.password ? { meest_password: body.password } : {}),
      ...(body.api_token ? { meest_api_token: body.api_token } : {}),
    }
    for (const [name, text] of Object.entries(secrets)) checkSecret(name as 'meest_password', text)
    if (body.password && !next.login) refuse(400, 'До пароля потрібен логін API')
    store.shop.put({ ...withSecrets(shop, secrets), details: { ...shop.details, meest: next } })
    return playedAnswer({ ok: true }, body)
  }),
  route(
    'POST /api/meest/test',
    {
      right: 'settings',
      body: { shop_id: field.maybe(field.id()), login: field.text().default(''), password: PASSWORD, api_token: KEY },
    },
    (call) => {
      const { body } = call
      const shop = inForce(call.store, askedShop(call, body.shop_id))
      const refusal =
        (body.password && refusalOf('meest_password', body.password)) ||
        (body.login && refusalOf('meest_password', body.login)) ||
        (body.api_token && refusalOf('meest_api_token', body.api_token))
      if (refusal) refuse(400, refusal)
      if (!(body.api_token || (body.login && body.password) || shopRecord(shop).has_meest))
        refuse(400, 'Вкажіть логін і пароль або токен')
      const contract = shop.details.meest?.contract_id ?? ''
      return playedAnswer(
        {
          message: 'Доступ до Meest працює',
          allowed_cod: !hasWord('nocod', contract),
          contract_error: playsIn('refused', contract) ? 'договір не знайдено' : null,
        },
        body,
      )
    },
  ),
  route(
    'GET /api/meest/branches',
    {
      right: 'member',
      query: { shop_id: field.maybe(field.id()), branch_id: field.text().default(''), q: field.cut(200) },
    },
    (call): { items: readonly MeestBranchRecord[] } => {
      askedShop(call, call.query.shop_id)
      const { branch_id, q } = call.query
      return { items: branch_id ? MEEST_BRANCHES.filter((branch) => branch.id === branch_id) : findMeestBranches(q) }
    },
  ),
]

const ukrposhta = [
  route(
    'POST /api/ukrposhta/sender/setup',
    {
      right: 'settings',
      body: { shop_id: field.maybe(field.id()), ...fieldsOf(UKRPOSHTA_SENDER, field.text().default('')) },
    },
    (call) => {
      const { store, body } = call
      const { shop_id, ...sender } = body
      const shop = askedShop(call, shop_id)
      if (!inForce(store, shop).secrets.ukrposhta_bearer) refuse(400, 'Спершу збережіть токени Укрпошти')
      if (!/^\d{10}$/.test(sender.tin)) refuse(400, 'ІПН має 10 цифр')
      if (!normalizePhoneUa(sender.phone)) refuse(400, 'Телефон неповний: потрібен 0XXXXXXXXX')
      if (!/^\d{5}$/.test(sender.postcode)) refuse(400, 'Індекс має 5 цифр')
      store.shop.put({ ...shop, details: { ...shop.details, ukrposhta_sender: sender } })
      return playedAnswer({ ok: true }, body)
    },
  ),
]

export default [...meest, ...ukrposhta]
