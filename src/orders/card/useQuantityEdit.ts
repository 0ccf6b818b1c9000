import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { useKept } from '@/core/useKept'
import type { OrderDetail } from '../order'
import { saveRozetkaQuantities } from '../orderWrites'
import { changedQuantities, type Quantities, startQuantities } from './quantities'

const UNTOUCHED: Quantities = {}

/** Other quantities for a Rozetka order, typed line by line and sent together. */
export function useQuantityEdit({ id, marketplace, items }: OrderDetail) {
  const [touched, setTouched, dropTouched] = useKept(`quantities:${id}`, UNTOUCHED)
  const [isEditing, setEditing] = useState(touched !== UNTOUCHED)
  const { isBusy: isSaving, write } = useWrite({ notice: 'Не вдалося змінити кількість', otherwise: 'помилка' })
  const start = marketplace === 'rozetka' ? startQuantities(items) : null
  // A line that nobody has touched follows the order, and one that is gone is not sent.
  const lines = Object.entries(start ?? {}).map(([id, quantity]) => [id, touched[Number(id)] ?? quantity])
  const typed: Quantities = Object.fromEntries(lines)

  /** False where nothing can be changed from here. */
  function begin(): boolean {
    setEditing(start !== null)
    return start !== null
  }
  function end() {
    dropTouched()
    setEditing(false)
  }
  async function save() {
    const changes = changedQuantities(start ?? {}, typed)
    if (changes.length === 0) return end()
    const send = async () => {
      await saveRozetkaQuantities(id, changes)
      dropTouched()
      showToast({ ok: true, title: 'Кількість змінено на Розетці' })
    }
    if (await write(send)) end()
  }
  return {
    /** By the lines' `purchase_id`; none while nobody edits. */
    typed: isEditing && start ? typed : undefined,
    change: (line: number, quantity: number) => setTouched((known) => ({ ...known, [line]: quantity })),
    isSaving,
    begin,
    end,
    save,
  }
}
