import { useWrite } from '@/core/api/useWrite'
import { pluralUk } from '@/core/format'
import { readRuns, rereadRuns, retryRuns } from './automationData'

const WAS_OFF = /вимкнено/

/**
 * What buyers weren't told, and receipts that weren't issued, while an automation was off. Whoever switches it on again
 * decides about them: none of it can be taken back.
 */
export function useMissedRuns() {
  const { write, error } = useWrite({ notice: 'Не вдалося виконати пропущене', reread: rereadRuns })
  /** `name` as the journal has it, `does` in words. */
  async function offer(
    name: string,
    does = /^Чек /.test(name) ? 'Чеки запишуться в ДПС' : 'Покупці отримають повідомлення',
  ) {
    const runs = await readRuns().catch(() => [])
    const missed = runs.filter(
      ({ rule, status, detail, is_missed = WAS_OFF.test(detail) }) =>
        rule === name && status === 'skipped' && is_missed,
    )
    const count = missed.length
    if (count === 0) return
    const asks = {
      title: `Поки було вимкнено, пропущено ${count} ${pluralUk(count, 'замовлення', 'замовлення', 'замовлень')}. Виконати зараз?`,
      text: `«${name}»: зробимо лише те, що ще має сенс. ${does}.`,
      verb: 'Виконати',
      refusal: 'Не треба',
    }
    await write(() => retryRuns(missed.map(({ id }) => id)), { asks })
  }
  return { offer, error }
}
