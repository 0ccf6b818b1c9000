import { useEffect, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { showToast } from '@/core/events'
import { useIsGone } from '@/core/useIsGone'
import { deletedParcelText } from '../canceledParcel'
import { moneyOfDeleted } from '../moneyBack'
import type { OrderDetail } from '../order'
import { deleteManualOrder, mayDeleteOrder } from '../orderData'

const ARMED_FOR = 4000

export interface DeleteOrder {
  isArmed: boolean
  isDeleting: boolean
  /** The first press only arms; the second one within four seconds deletes. Where a buyer has paid or the box is packed, a question says so. */
  press: () => void
}

export function useDeleteOrder(order: OrderDetail | undefined, onDeleted: () => void): DeleteOrder | null {
  const [isArmed, setArmed] = useState(false)
  const [isDeleting, setDeleting] = useState(false)
  const isGone = useIsGone()
  useEffect(() => {
    // Also in a hidden tab: nobody comes back to a button that deletes at the first press.
    const timer = isArmed && setTimeout(() => setArmed(false), ARMED_FOR)
    return () => clearTimeout(timer || undefined)
  }, [isArmed])
  if (!order || !mayDeleteOrder(order)) return null
  const { id, shop_id } = order

  async function remove() {
    setDeleting(true)
    try {
      await deleteManualOrder(id, shop_id)
      if (!isGone.current) onDeleted()
    } catch (problem) {
      showToast({ ok: false, title: 'Не вдалося видалити', text: errorText(problem, 'Помилка') })
      setDeleting(false)
    }
  }
  return {
    isArmed,
    isDeleting,
    press: () => {
      if (isDeleting) return
      // Nobody reads that on a button.
      const told = [deletedParcelText(order), moneyOfDeleted(order)].filter(Boolean).join('\n')
      if (told) return void (window.confirm(`${told}\n\nВидалити замовлення?`) && remove())
      setArmed(!isArmed)
      if (isArmed) void remove()
    },
  }
}
