/*
 * Renders the editable offer of one draft: price, old price, SKU and quantity, plus an input for
 * each name in `draft.missing`. The offer inputs keep no text of their own: a keystroke goes to
 * the shared `editing` object, returns through `edit` and is laid over the stored values, and
 * leaving a field asks for the draft to be saved. Missing attributes take a shorter path, as each
 * input holds its own text and writes it straight to the draft.
 */
import { CircleAlert } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { TAB, useUnsaved } from '@/core/unsaved'
import { onlyDigits } from '@/stock/typed'
import { TextField } from '@/ui_kit/Field'
import { AmountField } from '@/ui_kit/NumberFields'
import { changeDraft, refreshDrafts } from '../draftsData'
import { isOnSale, type ListingDraftRecord } from '../listingDraft'
import { offerOf, type PendingEdit, shownTexts } from './draftRules'
import { type DraftEditing, notSaved } from './useDraftEdits'

interface Props {
  draft: ListingDraftRecord
  edit: PendingEdit | undefined
  editing: DraftEditing
  onNotice: (text: string) => void
}

export function DraftFields({ draft, edit, editing, onNotice }: Props) {
  const texts = shownTexts(draft, edit)
  // Unsaved typing counts here, so the discount badge follows the keystrokes: price 80 with old
  // price 100 gives (1 − 0.8) × 100, shown as −20%. With no price, or an old price not above it,
  // there is no badge.
  const { price, old } = offerOf(draft, edit)
  // The name is both the key under which the text is kept and the input name by which `DraftRow`
  // finds the field to focus.
  const bound = (name: keyof PendingEdit) => ({
    name,
    value: texts[name],
    onChange: (text: string) => editing.type(draft, { [name]: name === 'quantity' ? onlyDigits(text) : text }),
    onBlur: () => editing.saveDraftEdits(draft.id),
    'data-kept': true,
  })

  // Sent along by somebody who may not change it, a new price or quantity would hold up the texts as well.
  const isLocked = (right: 'prices' | 'stock_edit') => isOnSale(draft) && !canDo(right)
  // Spreads to nothing when it is false. It has to come after the field's own props, so that the
  // title about the missing right replaces the usual one.
  const lock = (right: 'prices' | 'stock_edit') => isLocked(right) && { disabled: true, title: NO_RIGHT_TEXT }
  const locked = [isLocked('prices') && 'ціну', isLocked('stock_edit') && 'кількість'].filter(Boolean)

  // Leaving an untouched input writes nothing. Any name other than 'колір' is stored as the brand,
  // so a further attribute would need its own case. The drafts are refreshed after a failure too.
  function saveDraftAttribute(name: string, text: string) {
    if (!text) return
    changeDraft(draft.id, name === 'колір' ? { color: text } : { brand: text })
      .catch((problem) => onNotice(errorText(problem, notSaved)))
      .finally(refreshDrafts)
  }

  return (
    <>
      <div className="ai-draft-fields">
        <AmountField
          label="Ціна продажу"
          placeholder="Ціна"
          unit={draft.currency === 'UAH' ? '₴' : draft.currency}
          {...bound('price')}
          {...lock('prices')}
        />
        <AmountField
          className="ai-old-price"
          label="Стара ціна"
          placeholder="Для знижки"
          title="Перекреслена ціна на Prom і Розетці. Має бути більшою за ціну продажу"
          unit={price > 0 && old > price ? `−${Math.round((1 - price / old) * 100)}%` : undefined}
          {...bound('rz_price_old')}
          {...lock('prices')}
        />
        <TextField label="Артикул" placeholder="Артикул" maxLength={25} {...bound('sku')} />
        <AmountField
          label="Кількість"
          placeholder="1"
          inputMode="numeric"
          title="Скільки товару є в наявності"
          unit="шт"
          {...bound('quantity')}
          {...lock('stock_edit')}
        />
      </div>
      {locked.length > 0 && (
        <p className="kx-hint">Товар уже продається: {locked.join(' і ')} змінює той, хто має на це право</p>
      )}
      {draft.missing?.length > 0 && (
        <div className="ai-line ai-missing">
          <span className="ai-alert" data-kind="warn">
            <CircleAlert size={15} aria-hidden /> Впишіть для Prom:
          </span>
          {draft.missing.map((name) => (
            <MissingField key={name} name={name} onSave={(text) => saveDraftAttribute(name, text)} />
          ))}
        </div>
      )}
    </>
  )
}

/** It saves itself when it is left. */
function MissingField({ name, onSave }: { name: string; onSave: (text: string) => void }) {
  // Enter only blurs the input, which leaves `onBlur` as the single place that saves.
  const [text, setText] = useState('')
  useUnsaved(text !== '', TAB)
  return (
    <input
      className="lg-input"
      aria-label={name}
      data-kept
      placeholder={name === 'колір' ? 'Колір, напр. Чорний' : 'Бренд, напр. Tefal'}
      value={text}
      onChange={({ target }) => setText(target.value)}
      onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
      onBlur={() => onSave(text.trim())}
    />
  )
}
