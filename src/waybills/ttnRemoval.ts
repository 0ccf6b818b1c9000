import { useWrite } from '@/core/api/useWrite'
import { CARRIERS, carrierOf } from '@/core/vocab/carriers'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { areGoodsWithBuyer, type OrderDetail, type OrderRecord } from '@/orders/order'
import { removeTtn } from './manualTtnData'

const HAS_LEFT =
  'Ця посилка вже поїхала. Прибрали помилково — впишіть той самий номер. Загубилась і надсилаєте товар удруге — спишіть загублений у «Складі»: замовлення списує товар лише раз.'
/** Of a wrong number, the order would keep what another parcel has collected. */
const STAYS_PAID =
  ' Замовлення лишиться оплаченим: якщо ця посилка була не його, зніміть позначку «Оплачено» в розділі «Оплата».'
const hasLeft = ({ delivery_status }: OrderRecord) => Boolean(delivery_status && delivery_status.category !== 'created')
type Removable = OrderRecord & Pick<Partial<OrderDetail>, 'ttn_shared'>
/** Nova Poshta alone is asked to drop its own copy. */
function whatGoes(order: Removable) {
  const isPaidByParcel = order.payment_status === 'paid' && isCashOnDelivery(order.payment_option_name)
  if (areGoodsWithBuyer(order) && isPaidByParcel) return HAS_LEFT + STAYS_PAID
  if (hasLeft(order)) return HAS_LEFT
  if (order.ttn_shared)
    return 'Приберемо її лише з цього замовлення. Сама накладна лишиться: вона є ще в іншому замовленні.'
  const carrier = carrierOf(order)
  if (carrier === 'nova_poshta')
    return 'Накладну видалимо в Новій Пошті (якщо її ще не передали до відправки) і прибремо із замовлення — назад вона не повернеться.'
  const whose = carrier === 'other' ? 'перевізника' : CARRIERS[carrier].label
  return `Приберемо її із замовлення — назад вона не повернеться. Саму накладну скасуйте в кабінеті ${whose}.`
}

/** Takes the waybill out of its order, once the user has read what goes with it. */
export function useTtnRemoval(order: Removable, ttn: string, rules?: Parameters<typeof useWrite>[0]) {
  const writing = useWrite(rules)
  async function remove(): Promise<boolean> {
    const question = `Видалити ТТН «${ttn}»?\n\n${whatGoes(order)} Потім можна виписати нову.`
    if (writing.isBusy || !window.confirm(question)) return false
    return writing.write(async () => {
      const answer = await removeTtn({ id: order.id, ttn })
      // Of a parcel that has left, there is nothing to delete.
      if (answer?.np_note && !hasLeft(order))
        window.alert(
          `Із замовлення ТТН прибрали, але в Новій Пошті видалити не вдалося: ${answer.np_note}\nВидаліть її в кабінеті НП, якщо вона там ще є.`,
        )
    })
  }
  return { ...writing, remove }
}
