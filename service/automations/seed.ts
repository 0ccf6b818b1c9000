import { RUN_NAMES } from '@/automations/runNames'
import { later } from '../core/days'
import type { Seed } from '../core/seed'
import { addRun, type Step } from './runFacts'

/** The owner has tried automatic waybills last week, and has switched them off again: nothing acts unasked. */
export const pastRunsSeed: Seed = {
  name: 'automations',
  version: 1,
  accounts: ['owner'],
  after: ['orders', 'waybills'],
  run({ store, ago }) {
    const shipped = store.order
      .all()
      .filter(({ marketplace, ttn_delivery_type }) => marketplace !== 'manual' && ttn_delivery_type === 'nova_poshta')
      .filter(({ ttn_created_at }) => ttn_created_at && ttn_created_at > ago(6) && ttn_created_at < ago(1))
      .toSorted((one, other) => one.id - other.id)
      .slice(0, 14)
    for (const [position, order] of shipped.entries()) {
      const made = order.ttn_created_at ?? order.date_created
      const outcomes: Pick<Step, 'status' | 'note'>[] = [
        { status: 'failed', note: 'Нова Пошта: сервіс не прийняв накладну' },
        { status: 'skipped', note: 'ТТН уже створено' },
      ]
      const outcome = outcomes[(position + 5) % 9] ?? { status: 'done', note: `Створено ТТН ${order.ttn}` }
      const at = outcome.status === 'failed' ? later(made, -20 * 60_000) : made
      const steps: Step[] = [{ action: { type: 'ttn' }, hours: null, due_at: at, ...outcome }]
      addRun(store, order, { source: 'preset:auto_ttn', rule: RUN_NAMES.auto_ttn, event: 'confirmed', steps }, at)
    }
  },
}
