interface CarrierRecord {
  readonly label: string
  /** Where sellers manage their parcels and keys. */
  readonly cabinet?: string
  /** The `ttn_delivery_type` of its waybills. */
  readonly type: string
  /** What names it in a text from outside. */
  readonly words: RegExp
  /** What means it as well where the text can hardly mean another. */
  readonly hints?: RegExp
  /** Tells its waybill numbers, where the texts say nothing. */
  readonly numbers?: RegExp
  /** The letter beside its numbers in the lists of orders. */
  readonly mark?: string
}

/** The names hold one another («Укрпошта», «Meest ПОШТА», «Нова Пошта»): the first that a text names is meant. */
export const CARRIERS = {
  ukrposhta: {
    label: 'Укрпошта',
    type: 'ukr_poshta',
    words: /укр[ .-]*по[шч]т|ukrpo[sc]h/i,
    numbers: /^0\d{12}$|^[a-z]{2}\d{9}ua$/i,
  },
  meest: {
    label: 'Meest',
    cabinet: 'https://business.meest.com',
    type: 'meest',
    words: /meest|міст[- ]?(експрес|пошт)/i,
    hints: /міст/i,
  },
  rozetka_delivery: {
    label: 'ROZETKA Delivery',
    type: 'rozetka_delivery',
    words: /rozetka|розетк/i,
    hints: /делівері|delivery/i,
    numbers: /^(PRM|RMP|UNK)-?\d|^\D*(\d\D*){12}$/i,
    mark: 'R',
  },
  nova_poshta: {
    label: 'Нова Пошта',
    cabinet: 'https://new.novaposhta.ua',
    type: 'nova_poshta',
    words: /nova|нова|нов\S+ по[шч]т|поштомат|np(?![a-z0-9_])|(^|[^а-яіїєґ])нп(?![а-яіїєґ])/i,
    hints: /nova|пошт/i,
    numbers: /^\D*(\d\D*){14}$/,
    mark: 'H',
  },
} as const satisfies Record<string, CarrierRecord>
export type CarrierKey = keyof typeof CARRIERS
const RECORDS: Readonly<Record<CarrierKey, CarrierRecord>> = CARRIERS
const KEYS = Object.keys(CARRIERS) as CarrierKey[]

export const carrierMark = (carrier: CarrierKey | 'other'): string =>
  (carrier !== 'other' && RECORDS[carrier].mark) || ''

export const isNamed = (carrier: CarrierKey, text: string): boolean => RECORDS[carrier].words.test(text)
export const isHinted = (carrier: CarrierKey, text: string): boolean =>
  isNamed(carrier, text) || Boolean(RECORDS[carrier].hints?.test(text))

const carrierNamed = (text: string): CarrierKey | 'other' => KEYS.find((key) => isNamed(key, text)) ?? 'other'
export const isNamedByOther = (carrier: CarrierKey, text: string): boolean =>
  KEYS.some((key) => key !== carrier && isNamed(key, text))

/** Whose waybills are of this type. Some servers write "ukrposhta", "rozetka" or "meest_express". */
export const carrierOfType = (type: string | null | undefined): CarrierKey | undefined =>
  KEYS.find((key) => CARRIERS[key].type === type || isNamed(key, type ?? ''))
/** What to call it. Justin carries nothing any more, but its waybills are still there. */
export function typeLabel(type: string): string | undefined {
  const carrier = carrierOfType(type)
  return carrier ? CARRIERS[carrier].label : type === 'justin' ? 'Justin' : undefined
}

/**
 * Streets and towns are called «Нова» too, and Nova Poshta's lockers stand in shops of the others. «Біля Розетки» is a
 * place: who sells by himself can't send with Rozetka.
 */
const BY_NOVA_POSHTA = /нов\S+ по[шч]т|nova ?po/i
/** As sellers and buyers write it themselves: «Meest, Київ, відділення №26». */
export const carrierInAddress = (address: string): CarrierKey | 'other' =>
  BY_NOVA_POSHTA.test(address)
    ? 'nova_poshta'
    : (KEYS.find((key) => key !== 'nova_poshta' && key !== 'rozetka_delivery' && isNamed(key, address)) ?? 'other')

interface Sent {
  delivery_provider?: string | null
  delivery_service_name?: string | null
  delivery_address?: string | null
}
/** Who is to carry the order: whom its channel names, else whom its address does. */
export function carrierMeant({
  delivery_provider,
  delivery_service_name,
  delivery_address,
}: Sent): CarrierKey | 'other' {
  const named = carrierNamed(`${delivery_provider ?? ''} ${delivery_service_name ?? ''}`)
  return named === 'other' ? carrierInAddress(delivery_address ?? '') : named
}

/** The buyer fetches it from the seller, and no carrier ever gets it. */
export function isPickup(order: Sent): boolean {
  const text = `${order.delivery_provider ?? ''} ${order.delivery_address ?? ''}`
  return /самовив/i.test(text) && !/відділен|поштомат/i.test(text) && carrierMeant(order) === 'other'
}

interface Shipped extends Sent {
  ttn?: string | null
  ttn_delivery_type?: string | null
}

/** Who carries the order: by its waybill's type, else as it was meant. */
export function carrierOf(order: Shipped): CarrierKey | 'other' {
  const { ttn, ttn_delivery_type: type } = order
  const ofType = carrierOfType(type)
  // A number typed in by hand is entered as Nova Poshta's where nobody is asked for the carrier: its form has to fit.
  if (ttn && type && (ofType !== 'nova_poshta' || CARRIERS.nova_poshta.numbers.test(ttn))) return ofType ?? 'other'
  const meant = carrierMeant(order)
  return KEYS.find((key) => key === meant || (ttn && RECORDS[key].numbers?.test(ttn))) ?? 'other'
}
/** Whose a number is that was typed in where nobody is asked for the carrier. */
export const carrierOfNumber = (ttn: string, order: Sent): CarrierKey | 'other' =>
  CARRIERS.nova_poshta.numbers.test(ttn) ? 'nova_poshta' : carrierOf({ ...order, ttn, ttn_delivery_type: '' })

/** "Укрпошта" passes as well, since it contains "пошт". */
export function isNovaPoshtaTtn(ttn: string | null | undefined, provider?: string | null): boolean {
  if (!ttn) return false
  return CARRIERS.nova_poshta.hints.test(provider ?? '') || /^20\d{12}$/.test(ttn.replace(/\D/g, ''))
}
export function isRozetkaDeliveryTtn(
  ttn: string | null | undefined,
  provider?: string | null,
  deliveryType?: string | null,
): boolean {
  if (!ttn) return false
  if (/^(PRM|RMP|UNK)-?\d/i.test(ttn)) return true
  return deliveryType ? /rozetka/i.test(deliveryType) : isNamed('rozetka_delivery', provider ?? '')
}
/** Whether the service prints this waybill's label itself; the excluded numbers print only in Prom's cabinet. */
export function isTrackableTtn(
  ttn: string | null | undefined,
  provider?: string | null,
  marketplace?: string | null,
): boolean {
  if (!ttn || /^(PRM|UNK)-?\d/i.test(ttn) || (marketplace === 'prom' && /^RMP-?\d/i.test(ttn))) return false
  return isNovaPoshtaTtn(ttn, provider) || isRozetkaDeliveryTtn(ttn, provider)
}
