import { Package } from 'lucide-react'
import type { ReactNode } from 'react'
import { decimalComma } from '@/core/format'
import { safePictureSrc } from '@/core/safeLink'
import { ownSku } from '@/stock/stock'
import type { PickLineRecord } from '../pickList'

interface Props {
  item: PickLineRecord
  /** Follows the article. */
  extra?: ReactNode
}
/** One product to take from the shelf. */
export function PickItemRow({ item, extra }: Props) {
  const picture = safePictureSrc(item.image)
  return (
    <div className="pick-item">
      {picture ? (
        <img src={picture} alt="" width={42} height={42} loading="lazy" />
      ) : (
        <span className="pick-no-photo">
          <Package size={18} strokeWidth={1.5} aria-hidden="true" />
        </span>
      )}
      <div>
        {item.name}
        <small>
          {ownSku(item.sku) ? <span className="kx-mono">{item.sku}</span> : 'Без артикула'}
          {extra}
        </small>
      </div>
      <b>{decimalComma(item.qty)}</b>
    </div>
  )
}
