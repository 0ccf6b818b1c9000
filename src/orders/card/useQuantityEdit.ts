import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { useKept } from '@/core/unsaved'
import type { OrderDetail } from '../order'
import { saveRozetkaQuantities } from '../orderData'
import { changedQuantities, type Quantities, startQuantities } from './quantities'

/** Other quantities for a Rozetka order, typed line by line and sent together. */
export function useQuantityEdit({ id, marketplace, items }: OrderDetail) {
  const [editing, setEditing, drop] = useKept<{ start: Quantities; now: Quantities } | undefined>(
    `quantities:${id}`,
    undefined,
  )
  const end = () => drop()
  const { isBusy: isSaving, write } = useWrite({ notice: 'Не вдалося змінити кількість', otherwise: 'помилка' })

  /** False where nothing can be changed from here. */
  function begin(): boolean {
    const start = marketplace === 'rozetka' && startQuantities(items)
    if (start) setEditing({ start, now: start })
    return Boolean(start)
  }
  async function save() {
    if (!editing) return
    const changes = changedQuantities(editing.start, editing.now)
    if (changes.length === 0) return end()
    const send = async () => {
      await saveRozetkaQuantities(id, changes)
      showToast({ ok: true, title: 'Кількість змінено на Розетці' })
    }
    if (await write(send)) end()
  }
  return {
    /** By the lines' `purchase_id`; none while nobody edits. */
    typed: editing?.now,
    change: (line: number, quantity: number) =>
      setEditing((known) => known && { ...known, now: { ...known.now, [line]: quantity } }),
    isSaving,
    begin,
    end,
    save,
  }
}
