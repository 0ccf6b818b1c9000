/*
 * Adds, edits and deletes a manual product of the catalogue in one dialog. The form starts from a
 * snapshot, `opened`, which later serves to tell what was changed, whether the article was renamed
 * and what the save should compare against. Submitting checks the form, asks about pieces that
 * meet others under a new article, saves, and then adds those pieces if they are further ones.
 * Saving and deleting share one busy key, while photo uploads have their own. The parent is told
 * through `onSaved` after a write has succeeded.
 */
import { Package, Send } from 'lucide-react'
import { useState } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { useWrite } from '@/core/api/useWrite'
import { dotted, parseAmount } from '@/core/format'
import { pickLang } from '@/core/lang'
import { isSameValue } from '@/core/merged'
import { canDo, canSeeCosts, canUseShop } from '@/core/rights'
import { startingShop, useShops } from '@/core/shop'
import { shortFop } from '@/core/shopNames'
import { tapFeedback } from '@/core/sound'
import { isLossAccepted } from '@/core/unsaved'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { FieldRow, TextAreaField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Note } from '@/ui_kit/Note'
import { AmountField } from '@/ui_kit/NumberFields'
import { RadioCard } from '@/ui_kit/RadioCard'
import { ShopField } from '@/ui_kit/ShopField'
import { saveForm } from '@/ui_kit/saveForm'
import {
  addManualProduct,
  deleteManualProduct,
  manualProductIn,
  rereadCatalogue,
  saveManualProduct,
  uploadProductPhotos,
} from '../catalogueData'
import { addMetPieces, knownFigure, knownText, useKnownGoods, useToSend } from '../knownGoods'
import { articlesOf, type ManualProductRecord } from '../manualProduct'
import { ProductPhotos } from './ProductPhotos'
import {
  FIELD_NAMES,
  fieldsNow,
  fieldText,
  isRenamed,
  type ProductForm,
  productBody,
  productFields,
  productProblem,
  sizesInTurn,
  startProductForm,
} from './productForm'
import { fieldLock, mustKeepPieces, SizeRows } from './SizeRows'

interface Props {
  /** Empty for a new product. */
  product: Partial<ManualProductRecord>
  /** Its ФОП, where another has the same goods. */
  owner?: string
  onClose: () => void
  /** Told of the ФОП whose product it is. */
  onSaved: (shopId: number) => void
  /**
   * Without this callback the publish button is not drawn, and a new product has no such button
   * either.
   */
  onPublish?: (product: ManualProductRecord) => void
}
/**
 * The fields that hold plain text, so that `text` below can wire any of them to an input by name.
 */
type TextName = Exclude<keyof ProductForm, 'hasSizes' | 'sizes' | 'images'>

/**
 * The id is what parts a stored product from a new one. As a type guard it also lets the code
 * after it use the whole record.
 */
const isStored = (product: Partial<ManualProductRecord>): product is ManualProductRecord => product.id !== undefined

/** The most pieces of one article. */
const piecesOf = ({ qty, variations }: ManualProductRecord) =>
  Math.max(qty ?? 0, ...variations.map((size) => size.qty ?? 0))

/** Whoever deletes what he still has should know that it leaves the stock too. */
function deleteQuestion({ qty, variations, is_in_kit, has_landing }: ManualProductRecord) {
  // A product with sizes counts the sizes and ignores its own quantity: sizes of 2 and 3 give 5,
  // where `piecesOf` gives 3. A missing quantity counts as zero.
  const pieces = variations.length > 0 ? variations.reduce((sum, size) => sum + (size.qty ?? 0), 0) : (qty ?? 0)
  const fate = is_in_kit ? 'вони лишаться для комплектів' : 'їх спишуть, якщо товару немає в інших картках'
  const loss = pieces > 0 ? ` На складі ще ${pieces} шт: ${fate}.` : ''
  const landing = has_landing ? ' Його рекламна сторінка закриється: вимкніть рекламу, що веде на неї.' : ''
  return `Видалити товар назавжди?${loss}${landing}`
}

export function ManualProductEditor({ product, owner, onClose, onSaved, onPublish }: Props) {
  const { shops = [] } = useShops()
  // A new product takes the active shop. If that gives zero or no number, the next line falls
  // through to the starting shop.
  const [chosenShop, setChosenShop] = useState(product.shop_id ?? Number(getActiveShopId()))
  // Worked out on each render rather than stored, because the shops may arrive after the dialog
  // has opened. It is 0 as long as no shop is known.
  const shopId = chosenShop || startingShop(shops)?.id || 0
  // Made once, at mount, and not changed afterwards. A new `product` prop does not reset the form,
  // so another product needs another mount.
  const [opened] = useState(() => startProductForm(product))
  const [form, setForm] = useState(opened)
  const { write, isRunning, error, setError } = useWrite()
  const isDirty = !isSameValue(form, opened)
  const isSaving = isRunning('save')
  const isUploading = isRunning('upload')

  // Merges into the latest form, not the one of this render, so typing and a finishing upload do
  // not overwrite each other.
  const change = (fields: Partial<ProductForm>) => setForm((before) => ({ ...before, ...fields }))
  const text = (name: TextName) => ({ value: form[name], onChange: (typed: string) => change({ [name]: typed }) })
  // Undefined and zero differ here: undefined marks a new product, whose figures are free, while a
  // stored product with zero pieces still has its price and stock fields under rights.
  const held = isStored(product) ? piecesOf(product) : undefined
  // Looks up the typed article for a new product without sizes. Sized products do the same for
  // their rows in `SizeRows`.
  const known = useKnownGoods(isStored(product) || form.hasSizes ? null : form.sku)
  // The order of the spreads matters: the lock and then the figure of known goods come after the
  // plain text props, and so win over them where they set the same prop.
  const lockable = (name: 'price' | 'cost_price' | 'qty' | 'sku') => ({
    ...text(name),
    ...fieldLock(held, name),
    ...knownFigure(known, name),
  })
  // Pieces move when a stored product without sizes has some and its article is changed. With zero
  // pieces there is nothing to ask about.
  const isMoving = isStored(product) && !form.hasSizes && Boolean(held) && isRenamed(form, opened)
  // Goods on marketplaces are left out because their stock stays under the present article, as the
  // note further down tells the user.
  const met = useKnownGoods(isMoving && !product.is_on_marketplaces ? form.sku : null)
  /** Whether its pieces lie beside those that the new article has already; null until somebody says so. */
  const [areMore, setAreMore] = useState<boolean | null>(null)
  // Asked for once the typed quantity differs from the opened one, and under the opened article,
  // since a new one may be typed in the same form.
  const toSend = useToSend(isStored(product) && form.qty !== opened.qty ? opened.sku : '')
  const sharing = product.shared_with ?? []
  // A shop that is not in the user's list still counts as an owner and gets a general name.
  const others = sharing.map((id) => shops.find((shop) => shop.id === id)?.name ?? 'іншого ФОП')

  function handleFiles(files: File[]) {
    const upload = async () => {
      const added = await uploadProductPhotos(files)
      // Appends to the photos as they are when the upload ends, so photos removed or reordered
      // meanwhile stay so. Submitting is blocked during an upload, and a save cannot miss the new
      // ones.
      setForm((before) => ({ ...before, images: [...before.images, ...added] }))
    }
    void write(upload, { key: 'upload', otherwise: 'Не вдалося завантажити фото' })
  }

  async function handleSubmit() {
    tapFeedback()
    // The callback tells the check whether this user may type the price of a given size, by the
    // same lock that disables the field.
    const problem = productProblem(form, (row) => !fieldLock(row.held, 'price'))
    if (problem) return setError(problem)
    function save() {
      if (!isStored(product)) return addManualProduct(productBody(form, shopId))
      // Both sides go through `productFields`, so the opened and the typed values are compared in
      // one shape.
      const fields = {
        opened: productFields(opened),
        typed: productFields(form),
        names: FIELD_NAMES,
        textOf: fieldText,
      }
      return saveForm(
        manualProductIn(product.id, (now) => fieldsNow(now, opened)),
        fields,
        async (whole) => {
          // `sizes` is a keyed object here, while the request body wants a list. Each call sends
          // the whole product, not just the sizes.
          const send = (sizes: typeof whole.sizes) =>
            saveManualProduct(product.id, productBody({ ...whole, sizes: Object.values(sizes) }, shopId))
          // The sets of sizes are sent strictly one after another in the order given. A failed
          // request throws, and the later ones are not sent.
          for (const sizes of sizesInTurn(whole.sizes, fields.opened.sizes)) await send(sizes)
        },
      )
    }
    // Stops before anything is written: the save must not start while it is unknown whether the
    // pieces are counted already.
    if (met && areMore === null) return setError(`Вкажіть, чи ці ${held} шт — ті самі, що вже лежать під ${met.sku}`)
    // The pieces are added after the save, so a failed save adds none. With 5 pieces under the new
    // article and 3 held, "others" means 8 in all and "the same" leaves 5, with no second write.
    // The cost passed on is the one the form was opened with, not one typed since.
    async function saveWithPieces() {
      await save()
      if (met && areMore && held) await addMetPieces(met, held, `з ${opened.sku}`, parseAmount(opened.cost_price))
    }
    // A new product asks for the catalogue to be read again; for a stored one nothing is passed.
    const reread = isStored(product) ? undefined : rereadCatalogue
    // On failure `onSaved` is not called, so the form stays with what was typed and the error
    // shows in the dialog.
    if (await write(saveWithPieces, { key: 'save', otherwise: 'Помилка збереження', reread })) onSaved(shopId)
  }

  /** What is published is the product as it is stored. */
  const publish = (stored: ManualProductRecord) => (!isDirty || isLossAccepted()) && onPublish?.(stored)

  async function handleDelete(stored: ManualProductRecord) {
    // The shop comes from the stored record, not from `shopId`, so the deletion goes to the
    // product's own shop.
    const { id, shop_id } = stored
    if (!confirm(deleteQuestion(stored))) return
    if (await write(() => deleteManualProduct(id, shop_id), { key: 'save', otherwise: 'Помилка видалення' }))
      onSaved(shop_id)
  }

  // Ticking sizes hides the product's own cost, quantity and article, and the size rows take their
  // place. The tick itself is hidden from a user who must keep the pieces, as switching would take
  // them from their article.
  return (
    <FormDialog
      isFinal={!isStored(product)}
      icon={Package}
      title={isStored(product) ? 'Редагувати товар' : 'Новий товар'}
      subtitle={dotted('Ручний товар каталогу', owner)}
      zIndex={1400}
      maxWidth={580}
      busyLabel="Збереження…"
      canSubmit={!isUploading}
      isBusy={isSaving}
      isDirty={isDirty}
      error={error}
      actions={
        isStored(product) && (
          <div className="own-editor-actions">
            {canDo('stock_edit') && <DeleteButton disabled={isSaving} onClick={() => handleDelete(product)} />}
            {onPublish && (
              <Button icon={Send} size="lg" disabled={isSaving} onClick={() => publish(product)}>
                {pickLang('Опублікувати', 'Publish')}
              </Button>
            )}
          </div>
        )
      }
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      {!isStored(product) && <ShopField shops={shops} value={shopId} onChange={setChosenShop} />}
      <ProductPhotos
        images={form.images}
        isUploading={isUploading}
        onChange={(images) => change({ images })}
        onFiles={handleFiles}
      />
      <TextField
        label="Назва (укр) *"
        placeholder="Сумка шкіряна чорна"
        autoFocus={!isStored(product) && !NO_AUTO_KEYBOARD}
        {...text('name_uk')}
      />
      <TextField label="Назва (рос)" placeholder="Сумка кожаная чёрная" {...text('name_ru')} />
      <FieldRow>
        <AmountField label="Ціна, ₴" placeholder="0" {...lockable('price')} />
        {!form.hasSizes && canSeeCosts() && (
          <AmountField label="Собівартість, ₴" placeholder="0" {...lockable('cost_price')} />
        )}
        {!form.hasSizes && <AmountField label="Залишок" placeholder="0" inputMode="numeric" {...lockable('qty')} />}
      </FieldRow>
      {!form.hasSizes && toSend > 0 && (
        <Note tone="warning" isNews>
          Ще {toSend} шт продано й чекають відправки: впишіть залишок без них.
        </Note>
      )}
      {!form.hasSizes && <TextField label="Артикул (SKU)" placeholder="напр. BAG-001" isMono {...lockable('sku')} />}
      {!mustKeepPieces(held) && (
        <CheckLine checked={form.hasSizes} onChange={(hasSizes) => change({ hasSizes })}>
          Товар з розмірами (одяг/взуття)
        </CheckLine>
      )}
      {known && <Note isNews>{knownText(known)}</Note>}
      {met && held && (
        <fieldset className="own-met">
          <legend>
            Під артикулом {met.sku} на Складі вже {met.qty} шт. А ці {held} шт?
          </legend>
          <RadioCard name="met" title="Це ще інші" checked={areMore === true} onChoose={() => setAreMore(true)}>
            Разом буде {(met.qty ?? 0) + held} шт
          </RadioCard>
          <RadioCard name="met" title="Це ті самі" checked={areMore === false} onChoose={() => setAreMore(false)}>
            Лишиться {met.qty} шт
          </RadioCard>
        </fieldset>
      )}
      {form.hasSizes && (
        <SizeRows rows={form.sizes} ownArticles={articlesOf(product)} onChange={(sizes) => change({ sizes })} />
      )}
      {product.is_on_marketplaces && isRenamed(form, opened) && (
        <Note tone="warning" isNews>
          Залишок ({product.qty} шт) лишиться за теперішнім артикулом: під ним ці товари продають маркетплейси.
        </Note>
      )}
      {others.length > 0 && isRenamed(form, opened) && (
        <Note tone="warning" isNews>
          {sharing.every(canUseShop)
            ? `Ці самі товари є ще в ${others.map(shortFop).join(', ')}: артикул і розміри зміняться й там. Назва, фото й ціна лишаться в кожного свої.`
            : 'Ці самі товари продає ще ФОП, до якого у вас немає доступу. Артикул і розміри в них спільні: змінити їх може власник акаунта.'}
        </Note>
      )}
      <TextAreaField label="Опис" placeholder="Короткий опис товару" {...text('description')} />
    </FormDialog>
  )
}
