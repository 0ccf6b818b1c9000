import { errorText, isUnanswered, isUnclear } from '@/core/api/failures'
import { ONLY_ONCE, useWrite, writeGuard } from '@/core/api/useWrite'
import { copyText, copyTextAsync } from '@/core/clipboard'
import { formatSum } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { useIsGone } from '@/core/useIsGone'
import { prepaidMistake } from '@/orders/moneyBack'
import {
  askingAgain,
  readRequisites,
  requisitesSentText,
  savePrepaidGone,
  sendRequisites,
  tellLater,
} from '@/payments/orderMoneyData'
import { orderPurpose } from '@/payments/paymentLink'
import { callNative } from '../native'
import { tap } from '../screen_kit/pieces'
import { FLASH_MS, type Flasher } from '../screen_kit/useFlash'
import { makePaymentLink } from './cardData'
import type { CardAction, CardOrder } from './cardRules'
import { LONG_FLASH_MS, NO_PHONE_TEXT, NOT_COPIED_TEXT, openViberChat } from './messengers'

/** Whoever leaves the card while the buyer is written to, and comes back, must not write twice. */
const guard = writeGuard()

/** What asks the buyer for money; each tells on the card's message line how it went. */
export function usePaymentActions(order: CardOrder, shop: ShopRecord | undefined, line: Flasher) {
  const { write, isRunning } = useWrite()
  const sending = useWrite({ ...ONLY_ONCE, guard, notice: 'Реквізити покупцеві' })
  const isGone = useIsGone()

  function run(key: CardAction, work: () => Promise<void>, failureMs: number) {
    line.show(null)
    const tell = (problem: unknown) => line.fail(errorText(problem), failureMs)
    void write(() => work().catch(tell), { key, asks: key !== 'prepaid' && askingAgain(order) })
  }

  async function sharePaymentLink() {
    if (!shop) return
    const { url, sum } = await makePaymentLink(order, shop)
    const text = `${orderPurpose(order.order_id)} — ${formatSum(sum)} грн. Відкрийте посилання й оберіть свій банк: ${url}`
    try {
      await callNative('Share', 'share', { title: 'Посилання на оплату', text })
    } catch {
      line.show({ isOk: true, text: (await copyText(url)) ? 'Посилання на оплату скопійовано' : url })
    }
  }
  function sendRequisitesToBuyer() {
    line.show(null)
    const send = async () => {
      const text = requisitesSentText(await sendRequisites(order))
      if (isGone.current) tellLater(`№${order.id}`, text)
      else line.succeed(text)
    }
    function tell(problem: unknown) {
      // Then a notice tells of it.
      if (isGone.current || isUnanswered(problem) || isUnclear(problem)) throw problem
      line.fail(errorText(problem), FLASH_MS)
    }
    void sending.write(() => send().catch(tell), { key: order.id, asks: askingAgain(order) })
  }
  async function sendRequisitesToViber() {
    const requisites = readRequisites(order.id)
    // Begun within the press: later an iPhone no longer lets the text be copied.
    const isCopied = await copyTextAsync(requisites.then(({ text }) => text))
    const { phone } = await requisites
    if (!openViberChat(phone)) line.fail(NO_PHONE_TEXT, LONG_FLASH_MS)
    else if (isCopied) line.succeed('Текст у буфері. Встав у Viber (Cmd/Ctrl+V).', LONG_FLASH_MS)
    else line.fail(NOT_COPIED_TEXT, LONG_FLASH_MS)
  }

  async function takePrepaidOff() {
    await savePrepaidGone(order)
    line.succeed('Записано')
  }

  return {
    isRunning,
    prepaid: () => confirm(prepaidMistake(order)?.question) && run('prepaid', takePrepaidOff, LONG_FLASH_MS),
    paylink: () => run('paylink', sharePaymentLink, 0),
    req: tap(sendRequisitesToBuyer),
    isSending: sending.isBusy,
    reqViber: tap(() => run('reqViber', sendRequisitesToViber, LONG_FLASH_MS)),
  }
}
