import { at } from '@/core/api/contract'
import type { ShopRecord } from '@/core/shop'

interface ShopRoutine {
  flag: keyof ShopRecord
  /** What follows "/api/shops/<id>/". */
  path: string
  /** Tells the routines apart that share the address of deliveries. */
  marketplace?: string
  /** It is done together with this one, and rests while that is off. */
  within?: 'delivered_prom'
}
const DELIVERY = 'automation/delivery'

/** What is switched shop by shop: the flag of the shop's record, and where it is written. */
export const SHOP_AUTOMATION_MAP = {
  delivered_prom: { flag: 'auto_complete_delivery_prom', path: DELIVERY, marketplace: 'prom' },
  receipt_prom: { flag: 'auto_receipt_on_delivery', path: 'automation/delivery-receipt', within: 'delivered_prom' },
  delivered_roz: { flag: 'auto_receipt_delivery_rozetka', path: DELIVERY, marketplace: 'rozetka' },
  delivered_other: { flag: 'auto_receipt_delivery_other', path: DELIVERY, marketplace: 'other' },
  paid_ttn: { flag: 'auto_receipt_paid_ttn', path: DELIVERY, marketplace: 'paid_ttn' },
  delivered_manual: { flag: 'auto_receipt_manual', path: DELIVERY, marketplace: 'manual' },
  auto_accept: { flag: 'auto_accept_new_orders', path: 'automation/auto-accept' },
  ttn_status: { flag: 'auto_ttn_status_prom', path: 'automation/ttn-status' },
  defer_return: { flag: 'defer_stock_return_until_delivered', path: 'automation/defer-return' },
  sms_ttn: { flag: 'sms_auto_ttn', path: 'sms/auto-ttn' },
  prom_pay_receipt: { flag: 'prom_pay_receipt_by_prom', path: 'automation/prom-pay-receipt' },
} as const satisfies Record<string, ShopRoutine>
export type RoutineKey = keyof typeof SHOP_AUTOMATION_MAP

type WithRoutines = Pick<ShopRecord, (typeof SHOP_AUTOMATION_MAP)[RoutineKey]['flag']>
export const isRoutineOn = (shop: WithRoutines, key: RoutineKey): boolean =>
  Boolean(shop[SHOP_AUTOMATION_MAP[key].flag]) && !isResting(shop, key)
/** What it is a part of is off: its own switch does nothing. */
export function isResting(shop: WithRoutines, key: RoutineKey): boolean {
  const { within }: ShopRoutine = SHOP_AUTOMATION_MAP[key]
  return within !== undefined && !isRoutineOn(shop, within)
}

export interface AutoAcceptSettings {
  minutes?: number
  prom_status?: string | null
  crm_status_id?: number | null
}
const DEFAULT_ACCEPT_MINUTES = 30
export const acceptMinutes = (shop: Pick<ShopRecord, 'auto_accept_after_min'>) =>
  shop.auto_accept_after_min ?? DEFAULT_ACCEPT_MINUTES

/** These settings as fields of the shop's record; what is not given is left out. */
export const acceptFields = ({ minutes, prom_status, crm_status_id }: AutoAcceptSettings) => ({
  ...(minutes !== undefined && { auto_accept_after_min: minutes }),
  ...(prom_status !== undefined && { auto_accept_prom_status: prom_status }),
  ...(crm_status_id !== undefined && { auto_accept_crm_status_id: crm_status_id }),
})

/** What is chosen of a routine: its switch, and what accepting by itself has beside it. */
export type RoutineChoice = { enabled?: boolean } & AutoAcceptSettings
export const routineFields = (key: RoutineKey, { enabled, ...settings }: RoutineChoice): Partial<ShopRecord> => ({
  ...(enabled !== undefined && { [SHOP_AUTOMATION_MAP[key].flag]: enabled }),
  ...acceptFields(settings),
})

/** The address and the body of the PATCH that changes a routine. */
export function routineRequest(key: RoutineKey, shopId: number, chosen: RoutineChoice & { enabled: boolean }) {
  const routine = SHOP_AUTOMATION_MAP[key]
  const { marketplace }: ShopRoutine = routine
  return { address: at(`/api/shops/:id/${routine.path}`, { id: shopId }), body: { ...chosen, marketplace } }
}

export const CONNECT_REGISTER = 'Підключіть касу (Checkbox або Вчасно.Каса) в Налаштування → ФОПи'
export const SHOP_REQUIREMENTS = {
  prom: { fields: ['has_prom'], text: 'Prom не підключено' },
  rozetka: { fields: ['has_rozetka'], text: 'Розетку не підключено' },
  /** Only there an order has a chat of its own, and is paid online before it goes. */
  prom_or_rozetka: { fields: ['has_prom', 'has_rozetka'], text: 'Потрібен Prom чи Розетка' },
  epicentr_or_kasta: { fields: ['has_epicentr', 'has_kasta'], text: 'Потрібен Епіцентр чи Kasta' },
  accepting: { fields: ['has_prom', 'has_rozetka', 'has_epicentr'], text: 'Потрібен Prom, Розетка чи Епіцентр' },
  fiscal: { fields: ['has_fiscal'], text: 'Потрібна каса (Checkbox або Вчасно.Каса)' },
  requisites: { fields: ['has_requisites'], text: 'Потрібні реквізити (IBAN і ЄДРПОУ) у налаштуваннях ФОПа' },
  sms: { fields: ['has_sms'], text: 'Потрібен SMS-сервіс (TurboSMS або SMS-fly) у налаштуваннях ФОПа' },
} as const
export type Requirement = keyof typeof SHOP_REQUIREMENTS

/** Why the shop can't switch it on; nothing when it can. */
export function blockingText(shop: ShopRecord, needs: readonly Requirement[] = []): string | null {
  const lacking = needs.find((need) => !SHOP_REQUIREMENTS[need].fields.some((field) => shop[field]))
  return lacking ? SHOP_REQUIREMENTS[lacking].text : null
}

export const activeShops = (shops: readonly ShopRecord[] = []) => shops.filter((shop) => shop.is_active !== false)
