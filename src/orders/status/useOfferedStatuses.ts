import { useEffect, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { allowedStatuses } from '../allowedStatuses'
import { acceptedNext } from '../finalStatus'
import type { OrderRecord, StatusOption } from '../order'
import { readAvailableStatuses, useStatuses } from '../orderData'

const ROZETKA_CLOSED = 'Для цього статусу Rozetka не дозволяє переходів через API. Зміни статус у кабінеті Rozetka.'

/** What this person may choose for the order now, or why there is nothing yet. */
export function useOfferedStatuses(order: OrderRecord) {
  const { id, marketplace } = order
  const isRozetka = marketplace === 'rozetka'
  const usual = useStatuses(isRozetka ? null : marketplace)
  const own = useRozetkaStatuses(isRozetka ? id : null, String(order.status ?? ''))
  const all = (isRozetka ? own?.statuses : usual.data?.statuses) ?? []
  const failure = isRozetka ? own?.error : usual.data ? undefined : usual.error && errorText(usual.error)
  return {
    ...allowedStatuses(acceptedNext(order, all)),
    isFailed: Boolean(failure),
    waitText: failure
      ? `Помилка: ${failure}`
      : own && all.length === 0
        ? ROZETKA_CLOSED
        : own || usual.data
          ? 'Для цього замовлення немає статусів, які ви можете вибрати.'
          : 'Завантажую доступні статуси…',
  }
}

interface Available {
  statuses?: StatusOption[]
  error?: string
}
/** Rozetka allows only some steps from each status, so they are asked for anew each time. */
function useRozetkaStatuses(orderPk: number | null, current: string): Available | undefined {
  const [found, setFound] = useState<Available & { from: string }>()
  useEffect(() => {
    if (orderPk === null) return
    let isStale = false
    const take = (answer: Available) => !isStale && setFound({ ...answer, from: current })
    readAvailableStatuses(orderPk).then(take, () => take({ statuses: [], error: 'Не вдалося завантажити' }))
    return () => {
      isStale = true
    }
  }, [orderPk, current])
  return found?.from === current ? found : undefined
}
