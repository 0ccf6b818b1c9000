import { showToast, type Toast } from '../events'
import { errorText } from './failures'

export interface WayBack extends Pick<Toast, 'about'> {
  /** What was done: "Правило «Чеки» видалено". */
  done: string
  back: () => unknown
}

/** Somebody has to read the notice, see the mistake, and reach its button. */
export const OFFERED_MS = 12_000

/** For what is taken back elsewhere than by the same control. */
export function offerBack({ done, back, about }: WayBack) {
  async function run() {
    try {
      await back()
    } catch (problem) {
      showToast({ ok: false, title: 'Не скасовано', text: errorText(problem) })
    }
  }
  showToast({ ok: true, title: done, about, ms: OFFERED_MS, action: { label: 'Скасувати', run } })
}
