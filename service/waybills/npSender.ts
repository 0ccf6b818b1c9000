import { mayUseShop } from '@/core/access'
import { keysOf } from '@/core/collections'
import { isSameValue } from '@/core/merged'
import { isSenderReady, type NpSenderSettings } from '@/waybills/npSender'
import type { Store } from '../core/facts'
import { field, fieldsOf, type Input } from '../core/fields'
import { type RouteCall, refuse } from '../core/route'
import { isKeyEnded } from '../shops/endedKeys'
import { inForce, meantShop, type ShopFacts } from '../shops/shopFacts'
import { npBranch, npCity, npCityByName, npRef } from './npDirectory'

export const NP_SHOP = { shop_id: field.id().optional() }

/** "Оксана Бойко" signs up, and Nova Poshta calls her "Бойко Оксана". */
const surnameFirst = (name: string) => name.trim().replace(/^(.*) (\S+)$/, '$2 $1')

/**
 * The shop that a Nova Poshta address speaks of: named in the address, else in the header, else the first that this person
 * may use. One that ships orders of his shops is open to him for that, whoever's it is. Before its papers are typed in, the key's holder is the account's owner.
 */
export function askedNpShop(call: RouteCall<unknown, Input<typeof NP_SHOP>>): ShopFacts {
  const { store, user, query } = call
  const isShipper = store.order
    .where('fulfill_shop_id', query.shop_id ?? null)
    .some(({ shop_id, fulfill_shop_id }) => fulfill_shop_id && mayUseShop(user, shop_id))
  const known = isShipper ? store.shop.get(query.shop_id ?? 0) : undefined
  const shop = inForce(store, known ?? meantShop(call, query.shop_id))
  const owner = call.common.account.get(call.user.owner)
  const holder = owner?.full_name ? surnameFirst(owner.full_name) : null
  return shop.legal_name ? shop : { ...shop, legal_name: holder, phone: shop.phone || owner?.phone || null }
}
const KEY_ENDED = 'Нова Пошта більше не приймає ключ: оновіть його в «Налаштування → ФОПи»'
export function needNpKey(store: Store, shop: ShopFacts, endedText = KEY_ENDED) {
  if (!shop.secrets.np_api_key) refuse(400, 'Спершу збережіть API ключ Нової Пошти в налаштуваннях ФОПа')
  if (isKeyEnded(store, shop, 'np_api_key')) refuse(400, endedText)
}

interface NpCounterparty {
  Ref: string
  Description: string
  OwnershipFormDescription: string
  EDRPOU: string
}
export interface NpContact {
  Ref: string
  Description: string
  FirstName: string
  LastName: string
  Phones: string
}

const personOf = ({ legal_name, name }: ShopFacts) => (legal_name || name).replace(/^ФОП\s+/i, '')
const phoneOf = ({ id, phone }: ShopFacts) => (phone || `+38067${String(1_234_500 + id)}`).replace(/\D/g, '')

/** What Nova Poshta knows of the holder of the key: his business, and himself as a private person. */
export function counterpartiesOf(shop: ShopFacts): NpCounterparty[] {
  const person = personOf(shop)
  return [
    {
      Ref: npRef(`sender ${shop.id}`),
      Description: `${person} ФОП`,
      OwnershipFormDescription: 'ФОП',
      EDRPOU: shop.edrpou ?? '',
    },
    {
      Ref: npRef(`person ${shop.id}`),
      Description: 'Приватна особа',
      OwnershipFormDescription: 'Фізична особа',
      EDRPOU: '',
    },
  ]
}

function contact(shop: ShopFacts, name: string, phone: string): NpContact {
  const [LastName = '', FirstName = ''] = name.split(' ')
  return { Ref: npRef(`contact ${shop.id} ${name} ${phone}`), Description: name, FirstName, LastName, Phones: phone }
}
/**
 * A business with papers has three people; its owner was entered twice, as happens in that cabinet. The private person is
 * alone, and so is who has just begun.
 */
export function contactsOf(shop: ShopFacts, ref: string): NpContact[] {
  const person = personOf(shop)
  const phone = phoneOf(shop)
  const [business, self] = counterpartiesOf(shop)
  if (ref === self?.Ref) return [contact(shop, person, phone)]
  if (ref !== business?.Ref) return []
  const colleagues = shop.edrpou
    ? [
        contact(shop, 'Гнатюк Марія Степанівна', '380973104466'),
        contact(shop, person.toUpperCase(), phone),
        contact(shop, 'Бондар Ігор Олегович', '380505518207'),
      ]
    : []
  return [contact(shop, person, phone), ...colleagues]
}

/** Addresses that the business has in its cabinet: the first one has served longest. */
export function cabinetAddresses(shop: ShopFacts, ref: string) {
  if (ref !== counterpartiesOf(shop)[0]?.Ref) return []
  return [
    ['Київ', 'вул. Антоновича, 47, кв. 12'],
    ['Біла Церква', 'вул. Ярослава Мудрого, 30, склад 4'],
  ].map(([city = '', address]) => ({
    Ref: npRef(`address ${shop.id} ${address}`),
    Description: `${city}, ${address}`,
    CityRef: npCityByName(city)?.ref ?? '',
  }))
}

const TEXTS = [
  'sender_ref',
  'sender_name',
  'sender_city_ref',
  'sender_city_name',
  'sender_warehouse_ref',
  'sender_warehouse_name',
  'sender_address_ref',
  'sender_contact_ref',
  'sender_contact_name',
  'sender_phone',
  'send_cutoff',
  'default_weight',
] as const
const SIZES = ['default_length', 'default_width', 'default_height'] as const

const POINT = field.object(
  fieldsOf(['city_ref', 'city_name', 'warehouse_ref', 'warehouse_name'], field.text(500).default('')),
)

export const SENDER_SETTINGS = {
  ...fieldsOf(TEXTS, field.text(500).nullable().default(null)),
  // A side that no parcel can have counts as not given.
  ...fieldsOf(SIZES, field.number(1, 300).optional().catch(undefined)),
  sender_points: field.list(POINT, 20).default([]),
}

/** What of these settings is a second cabinet's own: in all else it follows its ФОП. Who sends and from where is one thing. */
export function ownSenderSettings(store: Store, shop: ShopFacts, settings: NpSenderSettings): NpSenderSettings {
  const { np_sender: _own, ...details } = shop.details
  const ofFop = inForce(store, { ...shop, details }).details.np_sender
  if (!ofFop) return settings
  const names = keysOf(SENDER_SETTINGS)
  const isOther = (name: keyof NpSenderSettings) => !isSameValue(ofFop[name] ?? null, settings[name] ?? null)
  const isSender = (name: string) => name.startsWith('sender_')
  const isOtherSender = names.filter(isSender).some(isOther)
  const own = names.filter((name) => (isSender(name) ? isOtherSender : isOther(name)))
  return Object.fromEntries(own.map((name) => [name, settings[name] ?? null]))
}

export interface NpSender {
  name: string
  phone: string
  city: string
  place: string
}
/** Who and where a parcel leaves from; `wanted` is one of the addresses of the settings or of the cabinet. */
export function senderOf(shop: ShopFacts, wanted?: string): NpSender {
  const settings = shop.details.np_sender
  if (!isSenderReady(settings)) return refuse(400, `Відправника Нової Пошти для «${shop.name}» не налаштовано`)
  const ref = wanted || settings.sender_address_ref || settings.sender_warehouse_ref
  const branch = npBranch(ref)
  const address = cabinetAddresses(shop, settings.sender_ref ?? '').find(({ Ref }) => Ref === ref)
  if (!branch && !address) return refuse(400, 'Нова Пошта не знає адреси відправника. Оберіть її в налаштуваннях ФОПа')
  return {
    name: settings.sender_contact_name || settings.sender_name || '',
    phone: settings.sender_phone ?? '',
    city: branch?.city.name ?? npCity(address?.CityRef)?.name ?? '',
    place: branch?.name ?? address?.Description ?? '',
  }
}

/** A sender that is set up: from a branch in Kyiv, with a second address in Bila Tserkva where `isLarge`. */
export function demoSender(shop: ShopFacts, isLarge: boolean): NpSenderSettings {
  const business = counterpartiesOf(shop)[0]
  const person = contactsOf(shop, business?.Ref ?? '')[0]
  const at = (city: string, number: number) => {
    const found = npCityByName(city)
    const branch = found && npBranch(npRef(`${found.ref} ${number}`))
    return {
      city_ref: found?.ref ?? '',
      city_name: city,
      warehouse_ref: branch?.ref ?? '',
      warehouse_name: branch?.name ?? '',
    }
  }
  const main = at('Київ', 2)
  return {
    sender_ref: business?.Ref,
    sender_name: business?.Description,
    sender_city_ref: main.city_ref,
    sender_city_name: main.city_name,
    sender_warehouse_ref: main.warehouse_ref,
    sender_warehouse_name: main.warehouse_name,
    sender_address_ref: null,
    sender_contact_ref: person?.Ref,
    sender_contact_name: `${person?.FirstName} ${person?.LastName}`,
    sender_phone: person?.Phones,
    sender_points: isLarge ? [at('Біла Церква', 1)] : [],
    send_cutoff: null,
    default_weight: null,
  }
}
