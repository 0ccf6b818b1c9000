import { type Holder, hasRight, type MemberAction } from './access'

export type Work = MemberAction | 'bank'
/** What each right lets people do. */
export const WORK: Record<Work, string> = {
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
  bank: 'бачити рахунки й надходження',
}

/** For whoever may not do something, who does it; nothing for whoever may. `work` names the one thing that it is about. */
export function whoseWork(user: Holder, right: Work, work = WORK[right]): string | null {
  if (hasRight(user, right)) return null
  return `${work.charAt(0).toUpperCase()}${work.slice(1)} може власник або той, кому він дозволив.`
}
