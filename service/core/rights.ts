import type { MemberAction, MemberSection, Right } from '@/core/access'
import { SECTION_LABELS } from '@/core/roles'

const SECTIONS = Object.fromEntries(
  Object.entries(SECTION_LABELS).map(([key, label]) => [key, `відкривати розділ «${label}»`]),
) as Record<MemberSection, string>

const ACTIONS: Record<MemberAction, string> = {
  ttn: 'створювати й змінювати накладні',
  receipts: 'видавати фіскальні чеки',
  order_status: 'змінювати статус замовлення',
  order_cancel: 'скасовувати замовлення, повертати товар і кошти',
  prices: 'змінювати ціни й знижки',
  stock_edit: 'змінювати залишки',
  chat_reply: 'відповідати покупцям у чатах',
  bulk_export: 'робити масові розсилки й вивантаження',
  settings: 'змінювати налаштування',
  finance: 'бачити фінанси',
}

/** How a missing right is told: the text completes "Немає права: …". */
export const RIGHTS: Record<Right, string> = {
  ...SECTIONS,
  ...ACTIONS,
  bank: 'бачити рахунки й надходження',
  owner: 'робити те, що може лише власник акаунта',
  operator: 'робити те, що може лише оператор',
}
