import { normalizePhoneUa } from '@/core/format'
import type { MeestBranchRecord, MeestSettingsRecord, UkrposhtaSenderRequest } from '@/shops/shopsData'
import { textOf } from './body'
import { refuse, route } from './route'
import { askedShop, inForce, type MeestDetails, shopRecord, type UkrposhtaSender, withSecrets } from './shops'
import { askedSlowly, checkSecret, refusalOf } from './shopsChecks'
import { without } from './shopsConnections'

const SETTINGS = { right: 'settings' } as const

const CITIES: [string, [number, string, number?][]][] = [
  [
    'Київ',
    [
      [1, 'вул. Хрещатик, 22', 30],
      [26, 'просп. Перемоги, 67', 1000],
      [58, 'вул. Антоновича, 90', 30],
      [112, 'вул. Драгоманова, 31', 30],
      [140, 'вул. Полярна, 20', 1000],
      [207, 'просп. Оболонський, 1', 10],
    ],
  ],
  [
    'Львів',
    [
      [2, 'вул. Городоцька, 174', 1000],
      [11, 'вул. Стрийська, 45', 30],
      [34, 'просп. Червоної Калини, 62', 30],
      [41, 'вул. Шевченка, 111', 10],
    ],
  ],
  [
    'Одеса',
    [
      [3, 'вул. Чорноморського козацтва, 72', 1000],
      [17, 'вул. Академіка Корольова, 33', 30],
      [25, 'просп. Небесної Сотні, 4', 30],
    ],
  ],
  [
    'Харків',
    [
      [5, 'просп. Науки, 27', 30],
      [14, 'вул. Полтавський Шлях, 56', 1000],
      [31, 'просп. Ювілейний, 54', 30],
    ],
  ],
  [
    'Дніпро',
    [
      [4, 'вул. Робоча, 23', 1000],
      [19, 'просп. Поля, 46', 30],
      [28, 'вул. Калинова, 87', 10],
    ],
  ],
  [
    'Вінниця',
    [
      [1, 'вул. Келецька, 57', 1000],
      [8, 'вул. Соборна, 34', 30],
    ],
  ],
  [
    'Івано-Франківськ',
    [
      [2, 'вул. Галицька, 67', 1000],
      [6, 'вул. Незалежності, 119', 30],
    ],
  ],
  [
    'Тернопіль',
    [
      [1, 'вул. Руська, 19', 30],
      [5, 'вул. Бродівська, 44', 1000],
    ],
  ],
  [
    'Рівне',
    [
      [3, 'вул. Соборна, 192', 30],
      [7, 'вул. Київська, 69', 1000],
    ],
  ],
  [
    'Луцьк',
    [
      [1, 'просп. Волі, 27', 30],
      [4, 'вул. Рівненська, 76', 1000],
    ],
  ],
  [
    'Полтава',
    [
      [2, 'вул. Європейська, 66', 1000],
      [9, 'вул. Соборності, 40', 30],
    ],
  ],
  [
    'Чернівці',
    [
      [1, 'вул. Головна, 246', 1000],
      [6, 'вул. Небесної Сотні, 5', 30],
    ],
  ],
  [
    'Хмельницький',
    [
      [3, 'вул. Зарічанська, 5', 30],
      [10, 'вул. Курчатова, 8', 1000],
    ],
  ],
  ['Ужгород', [[2, 'вул. Собранецька, 89', 30]]],
  [
    'Черкаси',
    [
      [1, 'бульв. Шевченка, 205', 30],
      [4, 'вул. Смілянська, 122', 1000],
    ],
  ],
  ['Суми', [[2, 'вул. Харківська, 8', 30]]],
  [
    'Житомир',
    [
      [1, 'вул. Київська, 77', 1000],
      [3, 'вул. Перемоги, 10', 30],
    ],
  ],
  ['Чернігів', [[5, 'просп. Миру, 49', 30]]],
]
const BRANCHES: readonly MeestBranchRecord[] = CITIES.flatMap(([city, branches], place) =>
  branches.map(([number, street, max_weight]) => ({
    id: `meest-${place + 1}-${number}`,
    label: `${city}, відділення №${number}, ${street}`,
    max_weight,
  })),
)
export const meestBranch = (id: string | undefined) => BRANCHES.find((branch) => branch.id === id)
const words = (text: string) =>
  text
    .toLowerCase()
    .split(/[\s,.№]+/)
    .filter(Boolean)

/** Every word has to begin one of the branch's: "київ 26" finds branch 26, not 126. */
export function findBranches(query: string): MeestBranchRecord[] {
  const asked = words(query)
  if (asked.length === 0) return []
  return BRANCHES.filter(({ label }) => {
    const known = words(label)
    return asked.every((word) => known.some((one) => (/^\d+$/.test(word) ? one === word : one.startsWith(word))))
  }).slice(0, 20)
}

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
      ...(has_meest && has_prom && !known.sender_branch_id ? { suggested_branch_id: BRANCHES[1]?.id } : {}),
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
    return { items: branch_id ? BRANCHES.filter((branch) => branch.id === branch_id) : findBranches(q) }
  }),
]

const SENDER_FIELDS = [
  'last_name',
  'first_name',
  'middle_name',
  'tin',
  'phone',
  'postcode',
  'region',
  'district',
  'city',
  'street',
  'house',
  'apartment',
] as const

const ukrposhta = [
  route<Partial<UkrposhtaSenderRequest>>(
    'POST /api/ukrposhta/sender/setup',
    (call) => {
      const { store, body } = call
      const shop = askedShop(call, body.shop_id)
      if (!inForce(store, shop).secrets.ukrposhta_bearer) refuse(400, 'Спершу збережіть токени Укрпошти')
      const sender = Object.fromEntries(SENDER_FIELDS.map((name) => [name, textOf(body[name])])) as UkrposhtaSender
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
