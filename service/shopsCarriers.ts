import { normalizePhoneUa } from '@/core/format'
import type { MeestSettingsRecord, UkrposhtaSenderRequest } from '@/shops/shopsData'
import { textOf } from './body'
import { refuse, route } from './route'
import {
  askedShop,
  inForce,
  type MeestDetails,
  shopRecord,
  UKRPOSHTA_SENDER,
  type UkrposhtaSender,
  withSecrets,
} from './shopFacts'
import { askedSlowly, checkSecret, refusalOf } from './shopsChecks'
import { without } from './shopsConnections'
import { findMeestBranches, MEEST_BRANCHES } from './waybillsMeestDirectory'

const SETTINGS = { right: 'settings' } as const

const EMPTY: MeestDetails = {
  login: '',
  contract_id: '',
  sender_name: '',
  sender_phone: '',
  sender_branch_id: '',
  sender_branch_label: '',
}

interface MeestChange extends Partial<MeestDetails> {
  shop_id?: number
  password?: string
  api_token?: string
  disconnect?: boolean
}

const meest = [
  route('GET /api/meest/settings', (call): MeestSettingsRecord => {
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
  }),
  route<MeestChange>(
    'POST /api/meest/settings',
    (call) => {
      const { store, body } = call
      const shop = askedShop(call, body.shop_id)
      const known = { ...EMPTY, ...inForce(store, shop).details.meest }
      if (body.disconnect) {
        const next = without(shop, ['meest_password', 'meest_api_token'])
        store.shop.put({ ...next, details: { ...next.details, meest: { ...known, login: '' } } })
        return { ok: true }
      }
      const next = { ...known }
      for (const field of Object.keys(EMPTY) as (keyof MeestDetails)[])
        if (typeof body[field] === 'string') next[field] = body[field].trim()
      if (next.sender_phone && !normalizePhoneUa(next.sender_phone)) refuse(400, 'Телефон відправника неповний')
      const secrets = {
        ...(body.password ? { meest_password: body.password } : {}),
        ...(body.api_token ? { meest_api_token: textOf(body.api_token) } : {}),
      }
      for (const [name, text] of Object.entries(secrets)) checkSecret(name as 'meest_password', text)
      if (body.password && !next.login) refuse(400, 'До пароля потрібен логін API')
      store.shop.put({ ...withSecrets(shop, secrets), details: { ...shop.details, meest: next } })
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
  route<{ shop_id?: number; login?: string | null; password?: string | null; api_token?: string | null }>(
    'POST /api/meest/test',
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
      return askedSlowly(body, {
        message: 'Доступ до Meest працює',
        allowed_cod: !/nocod/i.test(contract),
        contract_error: /refused/i.test(contract) ? 'договір не знайдено' : null,
      })
    },
    SETTINGS,
  ),
  route('GET /api/meest/branches', (call) => {
    askedShop(call, call.query.shop_id)
    const { branch_id, q = '' } = call.query
    return { items: branch_id ? MEEST_BRANCHES.filter((branch) => branch.id === branch_id) : findMeestBranches(q) }
  }),
]

const ukrposhta = [
  route<Partial<UkrposhtaSenderRequest>>(
    'POST /api/ukrposhta/sender/setup',
    (call) => {
      const { store, body } = call
      const shop = askedShop(call, body.shop_id)
      if (!inForce(store, shop).secrets.ukrposhta_bearer) refuse(400, 'Спершу збережіть токени Укрпошти')
      const sender = Object.fromEntries(UKRPOSHTA_SENDER.map((name) => [name, textOf(body[name])])) as UkrposhtaSender
      if (!/^\d{10}$/.test(sender.tin)) refuse(400, 'ІПН має 10 цифр')
      if (!normalizePhoneUa(sender.phone)) refuse(400, 'Телефон неповний: потрібен 0XXXXXXXXX')
      if (!/^\d{5}$/.test(sender.postcode)) refuse(400, 'Індекс має 5 цифр')
      store.shop.put({ ...shop, details: { ...shop.details, ukrposhta_sender: sender } })
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
]

export default [...meest, ...ukrposhta]
