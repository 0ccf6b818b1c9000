/*
 * Draws the sheet for typing in a product by hand and posts it as an own product. One form object
 * holds everything typed, as strings, with the addresses of uploaded photos beside it; both become
 * a request only when the save button is tapped. The sizes switch decides between a single
 * article, price and quantity, and a common price with a list of size rows. The rows keep no typed
 * text of their own: an edit goes up through SizeRows as a new array and lands in the form.
 * Uploading and saving are separate writes, and saving is disabled while photos are still
 * uploading.
 */
import { ImagePlus } from 'lucide-react'
import { useState } from 'react'
import { uploadProductPhotos } from '@/catalogue/catalogueData'
import { knownFigure, knownText, useKnownGoods } from '@/catalogue/knownGoods'
import { useWrite } from '@/core/api/useWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { BottomSheet } from '../BottomSheet'
import { GlassButton, PrimaryButton } from '../controls'
import { Picture, RemoveButton, TextField, TextInput, tap } from '../screen_kit/pieces'
import { ShopPicker, useMakingShop } from '../screen_kit/ShopPicker'
import { EMPTY_PRODUCT, emptySize, type ProductForm, productRequest, type SizeRow } from './productForm'
import { postProduct, rereadSales } from './saleData'

export function NewManualProductSheet({ onClose, onSaved }: { onClose: () => void; onSaved: () => void }) {
  const shop = useMakingShop()
  // Must start as the EMPTY_PRODUCT object itself: the sheet counts as dirty as soon as the form
  // is a different object, so a copy would be dirty from the start. Text that is typed and erased
  // again still counts as a change.
  const [form, setForm] = useState(EMPTY_PRODUCT)
  const [photos, setPhotos] = useState<string[]>([])
  // Merges into the form of the current render, so fields that change together belong in one call;
  // of two calls in the same event only the second would last.
  const change = (changed: Partial<ProductForm>) => setForm({ ...form, ...changed })
  // With sizes on, the single article is hidden and null goes in its place; each size row then
  // looks up its own article.
  const known = useKnownGoods(form.hasSizes ? null : form.sku)
  const uploading = useWrite({ otherwise: 'Не вдалось завантажити фото' })
  const saving = useWrite({ staysBusy: true, reread: rereadSales })

  function handleFiles({ target }: React.ChangeEvent<HTMLInputElement>) {
    // Copied into an array before the value is cleared, because clearing it also empties the
    // input's selection.
    const files = [...(target.files ?? [])]
    // Else the same files could not be chosen a second time.
    target.value = ''
    void uploading.write(async () => {
      const added = await uploadProductPhotos(files)
      // The updater works on the photos as they are when the upload ends, so one removed meanwhile
      // stays removed. The Set keeps addresses unique, which the React keys and the removal by
      // value rely on: ['/a'] with ['/a', '/b'] added gives ['/a', '/b'].
      setPhotos((known) => [...new Set([...known, ...added])])
    })
  }
  // Shared by both layouts, so a price typed before the sizes switch is flipped stays. The const
  // assertion keeps 'decimal' a literal type, as inputMode requires.
  const price = {
    placeholder: '0',
    inputMode: 'decimal',
    value: form.price,
    onChange: (typed: string) => change({ price: typed }),
  } as const
  // A faulty form makes productRequest throw here, before anything is posted.
  const save = () => postProduct({ ...productRequest(form, photos), shop_id: shop.shopId })

  return (
    <BottomSheet
      title="Новий товар"
      onClose={onClose}
      isBusy={saving.isBusy}
      isDirty={form !== EMPTY_PRODUCT || photos.length > 0}
    >
      <div className="pw-stack">
        <ShopPicker {...shop} />
        <div className="pw-field">
          <span>Фото</span>
          <div className="pw-photos">
            {photos.map((photo) => (
              <span key={photo}>
                <Picture src={photo} size={60} />
                <RemoveButton label="Видалити фото" onClick={() => setPhotos(photos.filter((one) => one !== photo))} />
              </span>
            ))}
            <label>
              {uploading.isBusy ? '…' : <ImagePlus size={20} />}
              <input
                type="file"
                accept="image/*"
                multiple
                aria-label="Додати фото"
                disabled={uploading.isBusy}
                onChange={handleFiles}
              />
            </label>
          </div>
        </div>
        <TextField label="Назва" placeholder="Назва товару" value={form.name} onChange={(name) => change({ name })} />
        <label className="pw-line pw-sizes-switch">
          <input type="checkbox" checked={form.hasSizes} onChange={tap(() => change({ hasSizes: !form.hasSizes }))} />
          Товар з розмірами (одяг/взуття)
        </label>
        {form.hasSizes ? (
          <>
            <TextField label="Ціна всіх розмірів ₴" {...price} />
            <SizeRows rows={form.sizes} onChange={(sizes) => change({ sizes })} />
          </>
        ) : (
          <>
            <TextField
              label="Артикул"
              autoCapitalize="off"
              placeholder="Необов'язково"
              value={form.sku}
              onChange={(sku) => change({ sku })}
            />
            <div className="ph-two">
              <TextField label="Ціна ₴" {...price} />
              <TextField
                label="Залишок"
                placeholder="0"
                inputMode="numeric"
                value={form.qty}
                {...knownFigure(known, 'qty')}
                onChange={(qty) => change({ qty })}
              />
            </div>
            {known && <Note isNews>{knownText(known)}</Note>}
          </>
        )}
        <ErrorNote error={saving.error ?? uploading.error} />
        <PrimaryButton
          disabled={uploading.isBusy}
          isBusy={saving.isBusy}
          busyLabel="Збереження…"
          onClick={tap(() => saving.write(save, { onDone: () => onSaved() }))}
        >
          Додати товар
        </PrimaryButton>
      </div>
    </BottomSheet>
  )
}

/**
 * A component for each row, because useKnownGoods is a hook and can't be called in the map of
 * SizeRows, where the number of rows varies.
 */
function SizeFields({ row, onChange }: { row: SizeRow; onChange: (changed: Partial<SizeRow>) => void }) {
  const known = useKnownGoods(row.sku)
  // The key is excluded since it identifies the row and is not typed text. In the inputs below the
  // cell is spread last, so a placeholder among the props from knownFigure would win over the one
  // written there.
  const cell = (name: Exclude<keyof SizeRow, 'key'>) => ({
    value: row[name],
    ...knownFigure(known, name),
    onChange: (text: string) => onChange({ [name]: text }),
  })
  return (
    <>
      <TextInput aria-label="Розмір" placeholder="S" {...cell('size')} />
      <TextInput placeholder="SKU" autoCapitalize="off" {...cell('sku')} />
      <TextInput placeholder="Ціна" inputMode="decimal" {...cell('price')} />
      <TextInput placeholder="К-сть" inputMode="numeric" {...cell('qty')} />
    </>
  )
}

/**
 * Rows are matched by object identity, so untouched ones must be passed on as the same objects.
 * The last remaining row has no remove button, which keeps the list from becoming empty. A new key
 * is one above that of the last row: after keys 0, 1 and 3 comes 4. As rows are added only at the
 * end, the keys stay unique.
 */
function SizeRows({ rows, onChange }: { rows: SizeRow[]; onChange: (rows: SizeRow[]) => void }) {
  return (
    <div className="ph-stack">
      {rows.map((row) => (
        <div key={row.key} className="pw-size-row">
          <SizeFields
            row={row}
            onChange={(changed) => onChange(rows.map((one) => (one === row ? { ...one, ...changed } : one)))}
          />
          {rows.length > 1 && (
            <RemoveButton label="Прибрати розмір" onClick={() => onChange(rows.filter((one) => one !== row))} />
          )}
        </div>
      ))}
      <GlassButton onClick={() => onChange([...rows, emptySize((rows.at(-1)?.key ?? 0) + 1)])}>
        + Додати розмір
      </GlassButton>
    </div>
  )
}
