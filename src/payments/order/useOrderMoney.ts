import { useState } from 'react'
import { errorText, isRefusal } from '@/core/api/failures'
import { ONLY_ONCE, useWrite, writeGuard } from '@/core/api/useWrite'
import { openApp } from '@/core/appLinks'
import { telegramChat, viberChat } from '@/core/chatLinks'
import { copyTextAsync } from '@/core/clipboard'
import { normalizePhoneUa, orderNoLabel } from '@/core/format'
import { useBriefState } from '@/core/useBriefState'
import { useIsGone } from '@/core/useIsGone'
import type { OrderDetail } from '@/orders/order'
import { owes } from '@/orders/owes'
import {
  askingAgain,
  cardLinkSentText,
  readRequisites,
  requisitesSentText,
  savePaidMark,
  sendCardLink,
  sendRequisites,
  tellLater,
} from '../orderMoneyData'
import type { CardLinkAnswer } from '../paymentsContract'
import { exactSum } from '../receipts'

/** What is said for a while under the buttons. */
interface Notice {
  text: string
  ms: number
  isFailure?: boolean
}

/** Whoever leaves the card while the buyer is written to, and comes back, must not write twice. */
const guard = writeGuard()

/** The ways to ask a buyer for an order's money, and what became of the last one. */
export function useOrderMoney(order: OrderDetail) {
  const keyOf = (action: 'paid' | 'chat' | 'card') => `${action}:${order.id}`
  const action = useWrite({ guard })
  const cardLink = useWrite({ ...ONLY_ONCE, guard })
  const [notice, setNotice] = useBriefState<Notice | null>(null, (said) => said?.ms)
  const [link, setLink] = useState<Partial<CardLinkAnswer> | null>(null)
  const isGone = useIsGone()
  const { askable, doubt } = owes(order)

  function clearMessage() {
    setNotice(null)
    action.forgetFailure()
  }
  function togglePaid() {
    clearMessage()
    const isPaid = order.payment_status !== 'paid'
    const mark = async () => {
      const isMeant = !isPaid || (await import('@/automations/isPaidMeant').then((asks) => asks.isPaidMeant(order)))
      if (isMeant) await savePaidMark(order, isPaid)
    }
    void action.write(mark, { key: keyOf('paid') })
  }
  function askByCard() {
    clearMessage()
    setLink(null)
    const send = async () => {
      const made = await sendCardLink(order)
      if (!isGone.current) setLink(made)
      else if (made.ok) tellLater(orderNoLabel(order), cardLinkSentText(made))
      else tellLater(orderNoLabel(order), 'Посилання на оплату не надіслано', false)
    }
    // What a parcel on its way collects is no part of the invoice.
    const sum = order.ttn ? '' : ` на ${exactSum(askable)}`
    const asks = {
      title: `Надіслати покупцю рахунок${sum} за замовлення ${orderNoLabel(order)}?`,
      text:
        doubt ??
        'Посилання на оплату карткою піде йому в чат або SMS. Щоб записати, що він уже заплатив, є «Оплачено».',
      verb: 'Надіслати',
    }
    void cardLink.write(send, { key: keyOf('card'), asks })
  }
  function askInChat() {
    clearMessage()
    const send = async () => {
      const text = requisitesSentText(await sendRequisites(order))
      if (isGone.current) tellLater(orderNoLabel(order), text)
      else setNotice({ text, ms: 3_500 })
    }
    void action.write(send, { key: keyOf('chat'), ...ONLY_ONCE, asks: askingAgain(order) })
  }

  /** Copying and opening are allowed only within the press, so neither waits for the text. */
  async function askInMessenger(messenger: 'Viber' | 'Telegram') {
    clearMessage()
    const phone = normalizePhoneUa(order.phone)
    if (!phone) return action.setError('Немає телефону клієнта')
    if (doubt && !window.confirm(doubt)) return
    const requisites = readRequisites(order.id)
    const copying = copyTextAsync(requisites.then(({ text }) => text))
    if (messenger === 'Viber') openApp(viberChat(phone))
    else window.open(telegramChat(phone), '_blank', 'noopener')
    const isCopied = await copying
    const refusal = await requisites.then(
      () => null,
      (problem) => isRefusal(problem) && errorText(problem),
    )
    const failure = refusal || 'Не вдалося скопіювати реквізити — надішліть кнопкою «Чат»'
    const text = isCopied ? `Реквізити скопійовано. У ${messenger} вставте в чат (Cmd/Ctrl+V).` : failure
    setNotice({ text, ms: 6_000, isFailure: !isCopied })
  }

  return {
    togglePaid,
    askByCard,
    askInChat,
    askInMessenger,
    isMarking: action.isRunning(keyOf('paid')),
    isSending: action.isRunning(keyOf('chat')),
    isMakingLink: cardLink.isBusy,
    done: notice?.isFailure ? null : notice?.text,
    error: notice?.isFailure ? notice.text : action.error,
    link,
    linkError: cardLink.error,
  }
}
export type OrderMoney = ReturnType<typeof useOrderMoney>
