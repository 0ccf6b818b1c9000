import { Check, Link2, X } from 'lucide-react'
import { useState } from 'react'
import { namedFields } from '@/core/api/fieldRefusals'
import { useWrite } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { canDo, canSeePage } from '@/core/rights'
import { useKept } from '@/core/useKept'
import { readRow } from '@/stock/stockData'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { Pill } from '@/ui_kit/Pill'
import type { SupplierFeedRecord } from '../supplierFeed'
import { InlineForm } from './InlineForm'
import type { OfferControlProps } from './OwnPriceEditor'
import { askBeforeTying, mayLink } from './offerRules'
import { linkOffer } from './offersData'

function doneText(sku: string | null, takesOffSale: boolean, own: number) {
  if (sku) return `Звʼязано з ${sku} — залишок і ціна оновляться протягом хвилини`
  if (!takesOffSale) return 'Відвʼязано'
  return own > 0 ? `Відвʼязано, у продажу лишилися ваші ${own} шт` : 'Відвʼязано, товар знято з продажу'
}

/** Ties an offer to one of the seller's articles, or lets it go. Each link needs its `key`: what is asked depends on it. */
interface Props extends OfferControlProps {
  feed: SupplierFeedRecord
}
export function OfferLinkControl({ feed, feedId, offer, toast }: Props) {
  const { offer_id, linked_sku, suggest_sku, target_qty, target_price, own_qty = 0 } = offer
  const offered = suggest_sku ?? offer.sku ?? ''
  const [text, setText, dropText] = useKept(`offer-link:${feedId}:${offer_id}`, offered)
  const [isAsking, setAsking] = useState(!linked_sku && text !== offered)
  // What the goods cost before they were tied doesn't come back.
  const keptPrice = linked_sku && feed.sync_price && target_price ? `Ціна лишиться ${formatUah(target_price)}` : ''

  const { write, isBusy } = useWrite({ otherwise: namedFields, notice: 'Звʼязок не змінено' })

  function close() {
    setAsking(false)
    dropText()
  }
  async function link(sku: string | null, takesOffSale = false) {
    setAsking(false)
    const isLinked = await write(async () => {
      const row = sku && canSeePage('stock') ? await readRow(sku) : undefined
      const price = Math.max(0, ...(row?.variations ?? []).map((card) => card.price ?? 0))
      const goods = row ? [{ ...row, to_send: row.to_send_qty, target_qty, price, target_price }] : []
      const tying = await askBeforeTying(goods, feed)
      if (!tying) return
      await linkOffer(feedId, offer_id, sku, { ...tying, zero_stock: takesOffSale })
      dropText()
      const done = doneText(sku, takesOffSale, own_qty)
      toast({ ok: true, msg: keptPrice ? `${done}. ${keptPrice}` : done })
    })
    // A refused article is there again to be mended.
    if (!isLinked && text !== offered) setAsking(true)
  }

  if (linked_sku && isAsking)
    return (
      <div className="offer-link offer-unlink">
        <span>Відвʼязати {linked_sku}. Залишок цього товару:</span>
        <Button onClick={() => link(null)}>Лишити як є</Button>
        {canDo('stock_edit') && (
          <Button kind="danger" onClick={() => link(null, true)}>
            {own_qty > 0 ? `Лишити свої ${own_qty} шт` : 'Зняти з продажу'}
          </Button>
        )}
        <Cross label="Скасувати" onClick={() => setAsking(false)} />
        {keptPrice && <span>{keptPrice}</span>}
      </div>
    )
  if (linked_sku)
    return (
      <div className="offer-link">
        <Pill tone="positive" title="Ваш артикул — залишок і ціна оновлюються">
          <Check size={12} strokeWidth={2.6} />
          <span>{linked_sku}</span>
        </Pill>
        <Cross label="Відвʼязати" disabled={isBusy} onClick={() => setAsking(true)} />
      </div>
    )
  if (!mayLink(feed)) return null
  if (isAsking)
    return (
      <InlineForm
        label="Ваш артикул"
        placeholder="ваш артикул"
        text={text}
        isTyped={text !== offered}
        onText={setText}
        onSubmit={(sku) => (sku ? link(sku) : close())}
        onCancel={close}
      />
    )
  return (
    <div className="offer-link">
      {suggest_sku && (
        <Button
          icon={Link2}
          className="offer-accent"
          title="У вас є товар з таким самим артикулом"
          disabled={isBusy}
          onClick={() => link(suggest_sku)}
        >
          <span>{suggest_sku}</span>
        </Button>
      )}
      <Button disabled={isBusy} onClick={() => setAsking(true)}>
        Звʼязати
      </Button>
    </div>
  )
}

const Cross = ({ label, ...button }: { label: string; disabled?: boolean; onClick: () => void }) => (
  <IconButton icon={X} title={label} size={13} {...button} />
)
