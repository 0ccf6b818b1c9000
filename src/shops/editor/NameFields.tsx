/*
 * Asks for the shop's name and, while the shop is still to be created, whose shop it is. The name
 * lives in the draft, so typing it re-renders its readers and not the whole editor. The chosen
 * parent is held by the caller instead, which turns it into a number when it creates the shop.
 */
import { type RefObject, useEffect } from 'react'
import { type ShopRecord, useShops } from '@/core/shop'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Field } from '@/ui_kit/Field'
import { useDraftText } from './draft'

interface Props {
  shop: ShopRecord | null
  field: RefObject<HTMLInputElement | null>
  /**
   * Stays true after a save without a name; the field also checks the text, so the mark goes with
   * the first character typed that is not a blank.
   */
  isMissing: boolean
  parentId: string
  onParentId: (id: string) => void
}

export function NameFields({ shop, field, isMissing, parentId, onParentId }: Props) {
  const [name, setName] = useDraftText('name')
  useEffect(() => {
    // Focus would open the on-screen keyboard where NO_AUTO_KEYBOARD is set, so it is left out
    // there.
    if (!NO_AUTO_KEYBOARD) field.current?.focus({ preventScroll: true })
  }, [field])
  return (
    <div className="shop-names">
      <Field label="Назва ФОПа">
        {(control) => (
          <input
            {...control}
            ref={field}
            className="lg-input"
            placeholder="ФОП Шевченко Т. Г."
            autoComplete="off"
            aria-invalid={isMissing && !name.trim()}
            value={name}
            onChange={(event) => setName(event.target.value)}
          />
        )}
      </Field>
      {!shop && <ParentChoice parentId={parentId} onParentId={onParentId} />}
    </div>
  )
}

/** Whose shop it is: a person of its own, or one more cabinet of somebody who is there already. */
function ParentChoice({ parentId, onParentId }: Pick<Props, 'parentId' | 'onParentId'>) {
  const { shops = [] } = useShops()
  // Only shops without a parent are offered, so a cabinet never hangs on another cabinet. Of shop
  // 3 and shop 8 with fop_parent_id 3, the list has just 3. Until the shops have loaded the list
  // is empty and the whole choice is absent.
  const parents = shops.filter((shop) => !shop.fop_parent_id)
  if (parents.length === 0) return null
  return (
    <Field label="Чий це магазин">
      {(control) => (
        <>
          <select
            {...control}
            className="lg-input"
            value={parentId}
            onChange={(event) => onParentId(event.target.value)}
          >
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
        </>
      )}
    </Field>
  )
}
