/*
 * Draws one kit as a card: its article and name, how many can be assembled, and its components
 * with their stock. The card holds no state; the edit and delete buttons, shown only with the
 * stock_edit right, just call back to the parent.
 */
import { Pencil, Trash2 } from 'lucide-react'
import { canDo } from '@/core/rights'
import { IconButton } from '@/ui_kit/IconButton'
import type { ProductKitRecord } from '../productKit'
import { pieces } from './kitForm'

interface Props {
  kit: ProductKitRecord
  /**
   * Needed for the hint at the bottom, which also wants a known kit.qty that differs from
   * kit.available: 5 against 3 shows it, null or equal figures don't.
   */
  isShared: boolean
  onEdit: () => void
  onDelete: () => void
}

/**
 * "|| undefined" removes data-short where there is enough, since React would write false out as an
 * attribute value. A null stock is marked like 0, but reads "немає".
 */
export const KitCard = ({ kit, isShared, onEdit, onDelete }: Props) => (
  <article className="lg-section kit-card" aria-label={kit.sku.toUpperCase()}>
    <header>
      <div className="kit-name">
        <b className="kx-mono">{kit.sku.toUpperCase()}</b>
        <small>{kit.name}</small>
      </div>
      <div className="kit-available">
        <b data-short={kit.available <= 0 || undefined}>{pieces(kit.available)} шт</b>
        <small>можна зібрати</small>
      </div>
      {canDo('stock_edit') && (
        <>
          <IconButton icon={Pencil} title="Змінити складові" onClick={onEdit} />
          <IconButton icon={Trash2} isDanger title="Видалити комплект" onClick={onDelete} />
        </>
      )}
    </header>
    <ul>
      {kit.components.map(({ sku, name, qty, stock }) => (
        <li key={sku} title={name || sku}>
          <b>
            {sku} × {pieces(qty)}
          </b>
          <span data-short={(stock ?? 0) <= 0 || undefined}>
            {' '}
            · на складі {stock === null ? 'немає' : pieces(stock)}
          </span>
        </li>
      ))}
    </ul>
    {isShared && kit.qty !== null && kit.qty !== kit.available && (
      <p className="kx-hint">У Складі зараз {pieces(kit.qty)} шт — оновиться з наступною зміною складових</p>
    )}
  </article>
)
