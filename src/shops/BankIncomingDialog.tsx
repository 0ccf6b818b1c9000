import { useEffect, useState } from 'react'
import { type ApiError, detailText } from '@/core/api/failures'
import { askFirst } from '@/core/askFirst'
import { orderListOf } from '@/core/chosenChannels'
import { dotted, formatUah, orderNoLabel } from '@/core/format'
import { handOff } from '@/core/handoff'
import { buyerName, type OrderRecord } from '@/orders/order'
import { openAddress } from '@/ui_kit/useModalHistory'
import { useStillRows } from '@/ui_kit/useStillRows'
import { dueOf } from '@/waybills/cashOnDelivery'
import { BankWaiting, BankWindow, Sum } from './bank/BankWindow'
import { markIncomingPaid, markIncomingsSeen, useBalances, useIncomings } from './bank/bankData'
import { IncomingCard } from './bank/IncomingCard'
import { priceText, useFopNames } from './bank/PaidOrderChoice'
import {
  BANKS,
  type BankIncomingRecord,
  type BankProvider,
  freeSumOf,
  isBankLimit,
  isTokenRefused,
  marketplaceOfNumber,
} from './incomings'

interface Props {
  shopId: number
  provider?: BankProvider
  onClose: () => void
}

/** What has come into one account, and the orders that it paid. */
export default function BankIncomingDialog({ shopId, provider = 'mono', onClose }: Props) {
  const { name, days } = BANKS[provider]
  const { data, error, isValidating, mutate } = useIncomings(shopId, provider)
  const balance = useBalances().data?.items.find((one) => one.shop_id === shopId && one.provider === provider)?.balance
  /** Payments that are being credited by hand, or have been. One order may be paid by several. */
  const [credits, setCredits] = useState<Record<string, 'busy' | 'done' | undefined>>({})
  /** Why the order that was chosen gets none of it: it may need nothing any more. */
  const [problems, setProblems] = useState<Record<string, unknown>>({})
  const fopOf = useFopNames()
  const still = useStillRows(data)
  // Not while payments are being credited: the next row's button stays in its place.
  const isOld = data && error && !isValidating && Object.keys(credits).length === 0
  // What the bank has refused to show, nobody has seen.
  const isNew = data !== undefined && !error && !isValidating
  useEffect(() => {
    if (provider === 'mono' && isNew) void markIncomingsSeen()
  }, [provider, isNew])

  async function credit(incoming: BankIncomingRecord, isRest?: true, onRefused?: (problem: unknown) => void) {
    const { id } = incoming
    if (credits[id] === 'busy') return
    const setCredit = (state?: 'busy' | 'done') => setCredits((now) => ({ ...now, [id]: state }))
    setCredit('busy')
    await markIncomingPaid(shopId, provider, incoming, isRest).then(
      () => setCredit('done'),
      (problem) => {
        setCredit()
        onRefused?.(problem)
      },
    )
  }

  /** Orders stand there under one another, and a payment may set off a waybill and an SMS by the seller's own rules. */
  async function choose(incoming: BankIncomingRecord, order: OrderRecord) {
    const { order_id, marketplace } = order
    const amount_uah = freeSumOf(incoming)
    const sum = formatUah(amount_uah, { digits: 'exact' })
    const isWanted = await askFirst({
      title: `Зарахувати ${sum} за замовлення ${orderNoLabel(order)}?`,
      text: dotted(buyerName(order), `замовлення на ${priceText(order)}`, fopOf(order)),
      verb: 'Зарахувати',
    })
    const match = { status: 'amount_mismatch', order_id, marketplace, expected: dueOf(order) }
    if (!isWanted) return
    const setProblem = (problem?: unknown) => setProblems((now) => ({ ...now, [incoming.id]: problem }))
    setProblem()
    await credit({ ...incoming, amount_uah, match }, undefined, setProblem)
  }

  return (
    <BankWindow
      title={`Надходження ${name} · ${days} днів`}
      subtitle={isOld ? problemText(error, provider) : undefined}
      maxWidth={560}
      onClose={onClose}
      side={
        typeof balance === 'number' && (
          <p className="bank-total">
            Баланс: <Sum value={balance}>{formatUah(balance)}</Sum>
          </p>
        )
      }
    >
      {(close) => (
        <div className="bank-list" {...still}>
          {!data && (
            <BankWaiting
              text={provider === 'mono' ? 'Завантаження… (ліміт Mono: 1 запит/хв)' : 'Завантаження…'}
              problem={error && problemText(error, provider)}
              onRetry={() => mutate()}
            />
          )}
          {data && !data.incoming?.length && <p className="kx-waiting">Вхідних надходжень за {days} днів немає</p>}
          {data?.incoming.map((incoming) => (
            <IncomingCard
              key={incoming.id}
              incoming={incoming}
              credit={credits[incoming.id]}
              problem={problems[incoming.id]}
              onCredit={(isRest) => void credit(incoming, isRest)}
              onChoose={(order) => void choose(incoming, order)}
              onOpenOrder={(order) => {
                openIncomingOrder(order, incoming.match?.marketplace)
                close()
              }}
            />
          ))}
        </div>
      )}
    </BankWindow>
  )
}

function problemText({ status, detail, body }: ApiError, provider: BankProvider) {
  const words = detailText(body)
  const isLimit = status === 429 || (status === 502 && (!words || isBankLimit(words)))
  if (provider === 'mono' && isLimit) return 'Ліміт Monobank — зачекай хвилину й онови'
  if (words && isTokenRefused(provider, words)) return 'Токен не діє — онови його в ФОП → Monobank'
  return `Помилка: ${detail || status || 'спробуй за хвилину'}`
}

function openIncomingOrder(q: string, marketplace?: string) {
  const showList = () => openAddress(`#orders/${orderListOf(marketplace || marketplaceOfNumber(q))}`)
  handOff('open-order', { q }, showList)
}
