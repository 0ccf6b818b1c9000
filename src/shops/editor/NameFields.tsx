import { type RefObject, useEffect, useId } from 'react'
import { type ShopRecord, useShops } from '@/core/shop'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { useDraftText } from './draft'

interface Props {
  shop: ShopRecord | null
  field: RefObject<HTMLInputElement | null>
  isMissing: boolean
  parentId: string
  onParentId: (id: string) => void
}

export function NameFields({ shop, field, isMissing, parentId, onParentId }: Props) {
  const id = useId()
  const [name, setName] = useDraftText('name')
  useEffect(() => {
    if (!NO_AUTO_KEYBOARD) field.current?.focus({ preventScroll: true })
  }, [field])
  return (
    <div className="shop-names">
      <div className="kx-field">
        <label className="lg-label lg-label--soft" htmlFor={id}>
          Назва ФОПа
        </label>
        <input
          ref={field}
          id={id}
          className="lg-input"
          placeholder="ФОП Шевченко Т. Г."
          autoComplete="off"
          aria-invalid={isMissing && !name.trim()}
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
      </div>
      {!shop && <ParentChoice parentId={parentId} onParentId={onParentId} />}
    </div>
  )
}

/** Whose shop it is: a person of its own, or one more cabinet of somebody who is there already. */
function ParentChoice({ parentId, onParentId }: Pick<Props, 'parentId' | 'onParentId'>) {
  const id = useId()
  const { shops = [] } = useShops()
  const parents = shops.filter((shop) => !shop.fop_parent_id)
  if (parents.length === 0) return null
  return (
    <div className="kx-field">
      <label className="lg-label lg-label--soft" htmlFor={id}>
        Чий це магазин
      </label>
      <select id={id} className="lg-input" value={parentId} onChange={(event) => onParentId(event.target.value)}>
        <option value="">Новий ФОП</option>
        {parents.map((shop) => (
          <option key={shop.id} value={shop.id}>
            Ще один кабінет ФОПа «{shop.name}»
          </option>
        ))}
      </select>
      <p className="shop-hint">
        {parentId
          ? 'Другий магазин того ж ФОПа (наприклад, ще один кабінет Prom). Реквізити, касу й доставку візьмемо з цього ФОПа.'
          : 'Окрема юридична особа зі своїми реквізитами, касою й доставкою.'}
      </p>
    </div>
  )
}
