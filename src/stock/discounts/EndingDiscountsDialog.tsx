/*
 * Lists the discounts it is handed, one line for each item, with its picture, name, article, shop
 * and size of the discount. It reads and changes nothing itself: the items come from the caller,
 * and closing is left to onClose.
 */
import { BadgePercent } from 'lucide-react'
import { formatUah } from '@/core/format'
import { Dialog } from '@/ui_kit/Dialog'
import { Thumb } from '@/ui_kit/Thumb'
import { LineText, ScrollList } from '../pieces'
import { type ExpiringDiscounts, shownSku } from '../stock'

interface Props {
  items: ExpiringDiscounts['items']
  onClose: () => void
}
/**
 * A disc_value of 15 is drawn as −15% for the type 'percent' and as minus 15 in hryvnias for
 * another type; a value that isn't a number draws nothing. The key joins shop, article and card,
 * so lines sharing an article stay apart.
 */
export default function EndingDiscountsDialog({ items, onClose }: Props) {
  return (
    <Dialog
      icon={BadgePercent}
      title="Знижки що закінчуються"
      subtitle="Обери дату у банері й натисни «Продовжити» — продовжаться всі одразу (прострочені + ≤3 дні)"
      maxWidth={640}
      onClose={onClose}
    >
      <div className="lg-body stk-body">
        <ScrollList label="Знижки що закінчуються">
          {items.map(({ product_id, image, name, sku, shop_name, disc_value, disc_type }) => (
            <li key={`${shop_name} ${sku} ${product_id}`} className="stk-line">
              <Thumb url={image} size={34} />
              <LineText name={name}>
                <span className="kx-mono">{shownSku(sku)}</span>
                {shop_name && ` · ${shop_name}`}
              </LineText>
              {typeof disc_value === 'number' && (
                <b>{disc_type === 'percent' ? `−${disc_value}%` : formatUah(-disc_value, { digits: 'exact' })}</b>
              )}
            </li>
          ))}
        </ScrollList>
      </div>
    </Dialog>
  )
}
