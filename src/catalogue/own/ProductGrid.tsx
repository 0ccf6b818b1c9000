/*
 * Shows products as a searchable grid of cards, each with a photo, name, price and the quantity
 * left to sell. `LongList` searches by the texts it is given and hands back the products to draw;
 * a click on a card passes its whole record to the parent through `onOpen`.
 */
import { LongList } from '@/ui_kit/LongList'
import { Pill } from '@/ui_kit/Pill'
import { Thumb } from '@/ui_kit/Thumb'
import { type ManualProductRecord, priceText, productName, qtyToSell, searchedTexts } from '../manualProduct'

interface Props {
  /**
   * Undefined leaves the owner's label off the card.
   */
  products: readonly ManualProductRecord[]
  /** Names the ФОП where another has the same goods. */
  ownerOf: (product: ManualProductRecord) => string | undefined
  onOpen: (product: ManualProductRecord) => void
}

/**
 * The pill turns negative at zero or below, so 1 piece is positive and 0 is not. Cards are keyed
 * by product id, which therefore has to be unique within the list.
 */
export const ProductGrid = ({ products, ownerOf, onOpen }: Props) => (
  <LongList items={products} textsOf={searchedTexts} searchHint="Назва або артикул">
    {(drawn) => (
      <ul className="own-grid" aria-label="Товари">
        {drawn.map((product) => (
          <li key={product.id}>
            <button type="button" className="kx-card own-card" onClick={() => onOpen(product)}>
              <Thumb url={product.image_url} size="100%" />
              <span className="own-card-name" title={productName(product)}>
                {productName(product)}
              </span>
              {ownerOf(product) && <span className="own-card-owner">{ownerOf(product)}</span>}
              <span className="own-card-figures">
                <b>{priceText(product)}</b>
                <Pill tone={qtyToSell(product) > 0 ? 'positive' : 'negative'}>{qtyToSell(product)} шт</Pill>
              </span>
            </button>
          </li>
        ))}
      </ul>
    )}
  </LongList>
)
