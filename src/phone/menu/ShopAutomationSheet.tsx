/*
 * Shows a card for each shop with the automatic routines that apply to it, and saves a switch as
 * soon as it is turned. `ROUTINES` decides which rows a shop gets, and `RoutineRow` combines the
 * shop's stored setting with the latest choice made here. Some switches depend on a cash register,
 * one asks before it changes, and switching on can lead to an offer to catch up on missed runs.
 */
import { routineKey, saveRoutine } from '@/automations/automationData'
import { useMissedRuns } from '@/automations/missedRuns'
import { isRunning, RUN_NAMES } from '@/automations/runNames'
import {
  CONNECT_REGISTER,
  isResting,
  isRoutineOn,
  type RoutineChoice,
  type RoutineKey,
} from '@/automations/shopRoutines'
import { errorText } from '@/core/api/failures'
import { chooseLast, useChosen } from '@/core/api/useChoices'
import type { ShopRecord } from '@/core/shop'
import { isOtherMarket, MARKET_KEYS } from '@/core/vocab/channels'
import { mayChangeIssuer } from '@/shops/promReceipts'
import { BottomSheet } from '../BottomSheet'
import { StateNote, Toggle, Waiting } from '../controls'
import { usePhoneShops } from '../root/rootData'

/**
 * Describes a row, not its state: whether it is on is worked out for each shop in `RoutineRow`.
 * `isShown` hides a row entirely, while a missing register only limits the switch.
 */
interface Routine {
  key: RoutineKey
  label: string
  isShown: (shop: ShopRecord) => boolean
  isSub?: boolean
  /** Without a cash register it can only be switched off. */
  needsRegister?: boolean
  hint?: string
}
const onProm = (shop: ShopRecord) => shop.has_prom

/**
 * Rows appear in this order. Those with `isSub` belong to the row above them, and the label of
 * `receipt_prom` even continues the sentence of `delivered_prom`, so moving one alone breaks the
 * meaning.
 */
const ROUTINES: Routine[] = [
  { key: 'ttn_status', label: 'Prom: авто-«Прийнято» при виписці ТТН', isShown: onProm },
  { key: 'delivered_prom', label: 'Prom: покупець забрав → «Виконано» + прохання про відгук', isShown: onProm },
  { key: 'receipt_prom', label: 'і видавати фіскальний чек', isShown: onProm, isSub: true, needsRegister: true },
  {
    key: 'prom_pay_receipt',
    label: 'Чеки за Пром-оплату й «частинами» пробиває Prom на вашу касу',
    isShown: onProm,
    isSub: true,
    hint: 'Kordyx не видасть другий чек і не покаже такі замовлення в «Чекають чек»',
  },
  {
    key: 'delivered_roz',
    label: 'Rozetka: авто-чек при доставці',
    isShown: (shop) => shop.has_rozetka,
    needsRegister: true,
  },
  {
    key: 'delivered_other',
    label: 'Епіцентр і Kasta: авто-чек при отриманні',
    // One connected marketplace of this group is enough, and a single switch then covers the
    // group.
    isShown: (shop) => MARKET_KEYS.some((key) => isOtherMarket(key) && shop[`has_${key}`]),
    needsRegister: true,
    hint: 'Не вмикайте, якщо чеки вже видає каса в кабінеті Епіцентру',
  },
  { key: 'defer_return', label: 'Відправлені посилки повертати на склад лише вручну', isShown: () => true },
]

export function ShopAutomationSheet({ onClose }: { onClose: () => void }) {
  const { data, error, mutate } = usePhoneShops()
  // Undefined means not loaded and shows the waiting state; an answer without `shops` counts as an
  // empty list and shows the note instead.
  const shops = data && (data.shops ?? [])
  return (
    <BottomSheet title="ФОПи · автоматизація" onClose={onClose}>
      {!shops && <Waiting error={error} onRetry={mutate} />}
      {shops?.length === 0 && <StateNote>ФОПів нема</StateNote>}
      <div className="ph-stack">
        {shops?.map((shop) => (
          <section key={shop.id} className="ph-card ph-routines" aria-label={shop.name}>
            <h3>{shop.name}</h3>
            {ROUTINES.filter(({ isShown }) => isShown(shop)).map((routine) => (
              <RoutineRow key={routine.key} shop={shop} routine={routine} />
            ))}
          </section>
        ))}
      </div>
    </BottomSheet>
  )
}

function RoutineRow({ shop, routine }: { shop: ShopRecord; routine: Routine }) {
  // The name contains the shop's id, so the same routine is chosen separately for each shop.
  // `useChosen` and `chooseLast` must get the same name, or the switch would not follow the tap.
  const name = routineKey(routine.key, shop.id)
  const { enabled: isOn = false } = useChosen<RoutineChoice>(name, { enabled: isRoutineOn(shop, routine.key) })
  const missed = useMissedRuns()
  // A routine that is on without a register can still be switched off, but is then locked: the
  // toggle is disabled only when the register is lacking and the routine is off. The call to
  // connect a register also takes the place of the routine's own hint.
  const lacksRegister = routine.needsRegister && !shop.has_fiscal
  const hint = lacksRegister ? CONNECT_REGISTER : routine.hint
  async function choose(enabled: boolean) {
    // This routine decides who issues the receipts, so the change of issuer is confirmed before
    // anything is chosen or saved. A refusal returns here and the switch keeps its position.
    if (routine.key === 'prom_pay_receipt' && !(await mayChangeIssuer(shop, enabled ? 'prom' : 'kordyx'))) return
    const isDone = await chooseLast(
      name,
      { enabled },
      (last) => saveRoutine(routine.key, shop.id, last),
      (problem) => alert(`Не вдалось зберегти: ${errorText(problem)}`),
    )
    // Missed runs are offered only once the setting is saved, only for switching on, and only for
    // routines that `isRunning` accepts, whose names are then looked up in `RUN_NAMES`.
    if (isDone && enabled && isRunning(routine.key)) await missed.offer(RUN_NAMES[routine.key])
  }
  return (
    <div className="ph-routine" data-sub={routine.isSub}>
      <span className="ph-grow ph-lines">
        {routine.label}
        {hint && <small>{hint}</small>}
      </span>
      <Toggle
        label={routine.label}
        on={isOn}
        disabled={(lacksRegister && !isOn) || isResting(shop, routine.key)}
        onChange={choose}
      />
    </div>
  )
}
