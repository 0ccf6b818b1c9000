import { Download, ExternalLink, Link2 } from 'lucide-react'
import { useState } from 'react'
import { safeHref } from '@/core/safeLink'
import type { ShopRecord } from '@/core/shop'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { CopyButton } from '@/ui_kit/CopyButton'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { qrDataUrl } from '@/ui_kit/QrCode'
import { GradientSpinner } from '@/ui_kit/spinners'
import { useCardWrite } from '../cardWrite'
import { paymentPageOf } from '../shopsData'

interface PayPage {
  url: string
  qr: string
}

/** One payment page of the shop for all buyers; each press asks for it anew. */
export function PermanentPayLink({ shop }: { shop: ShopRecord }) {
  const [page, setPage] = useState<PayPage | null>(null)
  const write = useCardWrite()
  const otherwise = 'Не вдалося створити посилання'

  const create = () =>
    write.run(
      'create',
      async () => {
        const { url } = await paymentPageOf(shop.id)
        const address = safeHref(url)
        if (!address) throw new Error(otherwise)
        const qr = await qrDataUrl(address)
        setPage({ url: address, qr })
      },
      otherwise,
    )
  if (page) return <PayPagePanel {...page} />
  return (
    <div className="shop-pay">
      <Button size="lg" className="shop-pay-button" disabled={write.running !== null} onClick={create}>
        {write.running ? <GradientSpinner size={15} /> : <Link2 size={16} />}
        {write.running ? 'Створюю…' : 'Постійне посилання на оплату'}
      </Button>
      <p className="shop-hint">
        Одне посилання на всі оплати: покупець вписує суму й обирає свій банк — реквізити підставляються самі. Закріпіть
        у профілі чи чаті.
      </p>
      <ErrorNote error={write.error} />
    </div>
  )
}

function PayPagePanel({ url, qr }: PayPage) {
  return (
    <div className="shop-pay-page">
      <code>{url}</code>
      <img src={qr} alt="QR на сторінку оплати" width={96} height={96} />
      <div>
        <CopyButton text={url} copiedMs={1_500} />
        <ButtonLink icon={ExternalLink} href={url} target="_blank" rel="noreferrer">
          Як бачить покупець
        </ButtonLink>
        <ButtonLink icon={Download} href={qr} download="oplata-qr.png">
          QR для друку
        </ButtonLink>
      </div>
    </div>
  )
}
