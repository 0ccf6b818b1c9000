/*
 * Lays out a product line with picture, name, article and quantity. Where `ownSku` finds no
 * article to show, a fixed text takes its place, so `extra` has something to follow in either
 * case.
 */
import type { ReactNode } from 'react'
import { decimalComma } from '@/core/format'
import { ownSku } from '@/stock/stock'
import { Thumb } from '@/ui_kit/Thumb'
import type { PickLineRecord } from '../pickList'

interface Props {
  item: PickLineRecord
  /** Follows the article. */
  extra?: ReactNode
}
/** One product to take from the shelf. */
export function PickItemRow({ item, extra }: Props) {
  return (
    <div className="pick-item">
      <Thumb url={item.image} size={42} />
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
