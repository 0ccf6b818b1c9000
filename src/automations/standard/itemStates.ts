import { dotted } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { CARRIERS } from '@/core/vocab/carriers'
import type { StandardPresetRecord } from '../records'
import { formatNextRun } from '../runTimes'
import { acceptMinutes, blockingText, isRoutineOn, type RoutineKey } from '../shopRoutines'
import type { PresetItem, ShopItem } from './catalogue'

export interface ItemState {
  isOn: boolean
  status?: string
  /** What it can't do anything without. */
  lack?: string
  isDisabled?: boolean
}

function activityOf({ done_7d, pending, next_run_at }: StandardPresetRecord) {
  if (done_7d > 0) return `${done_7d} за тиждень`
  return pending > 0 ? `${pending} в черзі · перше ${formatNextRun(next_run_at)}` : 'ще не спрацьовувало'
}
/** Switched on, it waits for a channel that no shop has: nobody must take it for work done. */
export const lackOf = (shops: readonly ShopRecord[], needs: ShopItem['needs']) => {
  const blocks = shops.map((shop) => blockingText(shop, needs))
  return blocks.every(Boolean) ? (blocks[0] ?? undefined) : undefined
}

export function presetState(
  preset: StandardPresetRecord | undefined,
  needs?: PresetItem['needs'],
  shops: readonly ShopRecord[] = [],
): ItemState {
  if (!preset) return { isOn: false }
  const lack = lackOf(shops, needs)
  if (lack) return { isOn: preset.on, lack, isDisabled: !preset.on }
  const failures = preset.failed_7d > 0 && `${preset.failed_7d} не вдалось`
  return { isOn: preset.on, status: dotted(preset.on && activityOf(preset), failures) }
}

const BUILTIN_WEEKLY_COUNTERS: Partial<Record<RoutineKey, string>> = {
  delivered_prom: 'auto_delivered_prom_review',
  delivered_roz: 'auto_delivered_rozetka',
  sms_ttn: 'ttn_sms',
}
export function shopState(
  { key, needs }: ShopItem,
  shops: ShopRecord[],
  builtin: Record<string, number> = {},
): ItemState {
  const on = shops.filter((shop) => isRoutineOn(shop, key)).length
  const count = builtin[BUILTIN_WEEKLY_COUNTERS[key] ?? '']
  if (on > 0)
    return {
      isOn: true,
      lack: lackOf(
        shops.filter((shop) => isRoutineOn(shop, key)),
        needs,
      ),
      status: dotted(shops.length > 1 && `${on} з ${shops.length} ФОПів`, count && `${count} за тиждень`),
    }
  const blocks = shops.map((shop) => blockingText(shop, needs))
  if (!blocks.every(Boolean)) return { isOn: false }
  return { isOn: false, status: blocks[0] ?? 'Недоступно', isDisabled: shops.length > 0 }
}

export function acceptDelayText(shops: ShopRecord[]): string {
  const [minutes, another] = new Set(shops.map(acceptMinutes))
  if (!minutes || another) return 'обраний час'
  return minutes === 60 ? '1 годину' : `${minutes} хвилин`
}

/** Who tells that a parcel is back. */
export const carrierText = (shops: ShopRecord[]): string =>
  shops.some(({ has_ukrposhta, has_meest }) => has_ukrposhta || has_meest) ? 'перевізник' : CARRIERS.nova_poshta.label
