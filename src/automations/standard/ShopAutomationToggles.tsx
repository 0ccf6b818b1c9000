/*
 * Lists one shop's routines as plain switches with hints, each flipped on its own. The rows come
 * from togglesOf, their state from the shop as useRoutines presents it, and flip carries a change
 * through: a question where the issuer of receipts would change, the write, the news and then the
 * offer about missed runs. Order matters there, since declining the question must leave the shop
 * untouched.
 */
import { byStatus } from '@/core/api/failures'
import type { ShopRecord } from '@/core/shop'
import { playClickTick } from '@/core/sound'
import { useBriefState } from '@/core/useBriefState'
import { mayChangeIssuer } from '@/shops/promReceipts'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { LGToggle } from '@/ui_kit/LGToggle'
import { Note } from '@/ui_kit/Note'
import { useRoutines } from '../automationData'
import { useMissedRuns } from '../missedRuns'
import { isRunning, RUN_NAMES } from '../runNames'
import { acceptMinutes, CONNECT_REGISTER, isResting, isRoutineOn, type RoutineKey } from '../shopRoutines'

interface Toggle {
  key: RoutineKey
  title: string
  hint: string
  /** It needs a cash register; this is its hint without one. */
  withoutRegister?: string
  /**
   * Affects only how the row looks. Whether a switch rests with its parent comes from isResting,
   * so receipt_prom is disabled while delivered_prom is off, but prom_pay_receipt is not.
   */
  isSub?: boolean
}
const NEEDS_REGISTER = 'Потрібна підключена каса'

/**
 * Rebuilt on each render because the title of auto_accept contains the delay. Rows are drawn in
 * this order, so a sub-row has to follow the one it belongs to.
 */
const togglesOf = (delay: string): Toggle[] => [
  {
    key: 'ttn_status',
    title: 'Виписав ТТН — статус сам стане «Прийнято» (Prom)',
    hint: 'Не треба вручну міняти статус замовлення після друку ЕН',
  },
  {
    key: 'delivered_prom',
    title: 'Покупець забрав посилку — статус «Виконано» і прохання про відгук самі (Prom)',
    hint: 'Як тільки ТТН показує «Вручено»: зміна статусу і повідомлення клієнту. Каса не потрібна',
  },
  {
    key: 'receipt_prom',
    title: 'і видавати фіскальний чек',
    hint: 'Необовʼязково — чек при доставці через підключену касу',
    withoutRegister: CONNECT_REGISTER,
    isSub: true,
  },
  {
    key: 'prom_pay_receipt',
    title: 'Чеки за Пром-оплату й «частинами» пробиває Prom на вашу касу',
    hint: 'Лише якщо в кабінеті Prom підключена ваша каса (Маркет Prom → Вчасно.Каса або Checkbox, автоматичний режим): тоді Prom сам пробиває чек на ваш ФОП, Kordyx не видаватиме другий і не покаже такі замовлення в «Чекають чек». Без цього не вмикайте — замовлення лишаться без чека',
    isSub: true,
  },
  {
    key: 'defer_return',
    title: 'Відправлені посилки повертати на склад лише вручну',
    hint: 'Скасоване до відправки повертається одразу. Відправлене без цієї галочки повернеться саме, коли Нова Пошта покаже «отримано назад» (або раніше — кнопкою «На склад»); з галочкою — лише кнопкою (Замовлення → фільтр «Повернення»)',
  },
  {
    key: 'auto_accept',
    title: `Нове замовлення саме стане «Прийнято»: Prom і Rozetka — через ${delay} (час — в «Автоматизаціях»), Епіцентр — одразу`,
    hint: 'Не треба вручну приймати кожне замовлення. Епіцентр до підтвердження не показує дані покупця, тому його приймаємо одразу',
  },
  {
    key: 'delivered_roz',
    title: 'Покупець забрав посилку — чек сам видається (Rozetka)',
    hint: 'Прохання відгуку не дублюємо — Rozetka сама шле його клієнту через 24г після виконання',
    withoutRegister: CONNECT_REGISTER,
  },
  {
    key: 'delivered_other',
    title: 'Покупець отримав замовлення — чек сам видається (Епіцентр і Kasta)',
    hint: 'Якщо чеки вже видає власна каса в кабінеті Епіцентру, не вмикайте: буде другий чек на те саме замовлення',
    withoutRegister: NEEDS_REGISTER,
  },
  {
    key: 'delivered_manual',
    title: 'Ручні замовлення з наложкою — чек, коли покупець забрав посилку',
    hint: 'OLX, Instagram, телефон: замовлення, створене вручну, з накладеним платежем і ТТН. Якщо був чек передоплати — видасться чек на залишок',
    withoutRegister: NEEDS_REGISTER,
  },
]

/**
 * Tells how many delivered orders were marked without being acted on again, if the answer has a
 * count: 12 adds a sentence with 12, and 0 adds one too. Only null or undefined leaves the short
 * text.
 */
function newsOf(isOn: boolean, seeded: number | null | undefined) {
  if (!isOn) return 'Вимкнено'
  return seeded == null ? 'Увімкнено' : `Увімкнено. ${seeded} вже доставлених замовлень позначено (без повторної дії)`
}

export function ShopAutomationToggles({ shop: stored }: { shop: ShopRecord }) {
  const { asChosen, change, error } = useRoutines({ otherwise: byStatus })
  const [news, setNews] = useBriefState('', 4_000)
  const missed = useMissedRuns()
  // Everything below reads this shop and not the stored one, so the switches, the delay and the
  // next change all start from the same state.
  const shop = asChosen(stored)
  // Reads 30 when the shop has no time of its own. The title then says '30 хв', while 60 is worded
  // as '1 год'.
  const minutes = acceptMinutes(shop)
  async function flip(key: RoutineKey, enabled: boolean) {
    playClickTick()
    setNews('')
    // Asked in both directions, naming who would issue the receipts afterwards. It comes before
    // the write, so a refusal sends nothing and the switch stays as it was.
    if (key === 'prom_pay_receipt' && !(await mayChangeIssuer(shop, enabled ? 'prom' : 'kordyx'))) return
    const isDone = await change(key, shop, { enabled }, (answer) => {
      // ttn_status gives no news, and neither does a change that brings no answer.
      if (answer && key !== 'ttn_status') setNews(newsOf(enabled, answer.seeded))
    })
    // Offered only after a successful switch-on. defer_return and prom_pay_receipt do no runs of
    // their own, so isRunning leaves them out.
    if (isDone && enabled && isRunning(key)) await missed.offer(RUN_NAMES[key])
  }
  return (
    <>
      {togglesOf(minutes === 60 ? '1 год' : `${minutes} хв`).map(({ key, title, hint, withoutRegister, isSub }) => {
        // Only rows with a withoutRegister text can be blocked, and that text then replaces the
        // usual hint.
        const block = shop.has_fiscal ? undefined : withoutRegister
        // A blocked switch that is on can still be turned off, but a resting one is disabled
        // either way. It also reads as off while its own flag may remain set, so receipt_prom
        // comes back by itself when delivered_prom is switched on again.
        const isOn = isRoutineOn(shop, key)
        return (
          <div key={key} className="auto-head" data-sub={isSub || undefined}>
            <div>
              {title}
              <p className="kx-hint">{block ?? hint}</p>
            </div>
            <LGToggle
              on={isOn}
              ariaLabel={title}
              disabled={(Boolean(block) && !isOn) || isResting(shop, key)}
              onChange={(next) => flip(key, next)}
            />
          </div>
        )
      })}
      {news && <Note tone="positive">{news}</Note>}
      <ErrorNote error={error} />
    </>
  )
}
