import { useEffect, useRef, useState } from 'react'
import type { Write } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { useIsMobile } from '@/core/useIsMobile'
import { useCopied } from '@/ui_kit/useCopied'
import { bankLinkOf, isReceiverComplete, receiverOf, USUAL_PURPOSE } from '../paymentLink'
import { createPaymentLink, currentReceiver, NO_LINK_TEXT } from '../paymentLinkData'
import type { NextSale } from './useNextSale'

/** The transfer that pays the cart: its QR, and a link to send. Neither is ever of an earlier total or shop. */
export function useTransferLink({ shop, totals: { total } }: NextSale, writing: Write) {
  const isPhone = useIsMobile()
  const [made, setMade] = useState<{ bank_link: string; url: string }>()
  const { isCopied, copy } = useCopied(2_500)
  const receiver = shop && isReceiverComplete(receiverOf(shop)) ? receiverOf(shop) : null
  const transfer = receiver && total > 0 ? { ...receiver, amount: total.toFixed(2), purpose: USUAL_PURPOSE } : null
  const bank_link = transfer && bankLinkOf(transfer)
  const url = made?.bank_link === bank_link ? made?.url : undefined
  const shown = useRef(bank_link)
  useEffect(() => {
    shown.current = bank_link
  })

  async function shareOrCopyLink(address: string) {
    const text = `Оплата ${formatUah(total, { unit: 'грн', digits: 'exact' })} — відкрийте посилання і оберіть свій банк: ${address}`
    if (isPhone && (await share(text))) return
    if (await copy(address)) writing.setError(null)
  }

  function sharePaymentLink() {
    if (!shop || !transfer || !bank_link) return
    if (url) return void shareOrCopyLink(url)
    const create = async () => {
      await currentReceiver(shop)
      const address = await createPaymentLink({ ...transfer, bank_link, shop_id: shop.id })
      setMade({ bank_link, url: address })
      if (shown.current === bank_link) void shareOrCopyLink(address)
    }
    void writing.write(create, { key: 'link', otherwise: NO_LINK_TEXT })
  }

  const isBusy = writing.isRunning('link')
  const offer = isPhone ? 'Надіслати посилання на оплату' : 'Копіювати посилання на оплату'
  const idleLabel = isCopied ? 'Скопійовано ✓' : offer
  return { receiver, bank_link, url, sharePaymentLink, isBusy, label: isBusy ? 'Створюю…' : idleLabel }
}
export type TransferLink = ReturnType<typeof useTransferLink>

/** False where the device has no share sheet, or it was closed. */
async function share(text: string): Promise<boolean> {
  try {
    await navigator.share({ text })
    return true
  } catch {
    return false
  }
}
