/*
 * Creates a sales document of a given kind or edits an existing one. The form keeps its fields as
 * text in a draft; shop and number may be null there, and then a proposed shop and number stand
 * in. Choosing a shop changes the proposed number and the goods that the lines draw on. Saving
 * turns the draft into a body, stops on an empty or half-filled list, then either adds the
 * document or compares the typed body with the opened and the present one. The caller learns of
 * success through onSaved.
 */
import { FileText } from 'lucide-react'
import { useEffect, useState } from 'react'
import { startingShop, useShops } from '@/core/shop'
import { kyivToday } from '@/core/time'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { NoSaleNote } from '@/payments/NoSaleNote'
import { filledAnew, pickedArticles, useSellerGoods } from '@/stock/soldGoods'
import { DateField } from '@/ui_kit/DateField'
import { Field, SelectField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Note } from '@/ui_kit/Note'
import { AmountField } from '@/ui_kit/NumberFields'
import { ShopCardLink } from '@/ui_kit/ShopCardLink'
import { saveForm } from '@/ui_kit/saveForm'
import { DOCUMENT_KINDS, type DocumentKind, type ProductionDocumentRecord } from '../documents'
import { formatQty, formatUahSign, isBlank, textOrNull } from '../figures'
import { LineEditor } from '../LineEditor'
import { lineProblem } from '../lineProblem'
import { TotalBox } from '../pieces'
import type { DocumentBody, Made } from '../productionContract'
import { addDocument, documentAt, readNextNumber, saveDocument, useProductionWrite } from '../productionData'
import { useDraft } from '../useDraft'
import { DocumentLine } from './DocumentLine'
import { BLANK_LINE, contentOf, documentDraft, totalOf, withGoods } from './documentDraft'

/**
 * The same buyer field has another name in each kind of document, both in the form and in the
 * names given to saveForm.
 */
const BUYER_LABELS: Record<DocumentKind, string> = { invoice: 'Платник', waybill: 'Одержувач', act: 'Замовник' }

const DOCUMENT_FIELDS = {
  shop_id: 'ФОП (продавець)',
  number: 'Номер',
  doc_date: 'Дата',
  buyer_edrpou: 'ЄДРПОУ/ІПН',
  buyer_address: 'Адреса покупця',
  vat_percent: 'ПДВ, %',
  note: 'Примітка',
  items: 'Позиції',
}
/**
 * Only the lines need wording of their own, one text row for each item. For other fields undefined
 * leaves the wording to the receiver.
 */
const valueText = (field: string, value: unknown) =>
  field === 'items'
    ? (value as DocumentBody['items'])
        .map(({ name, qty, unit, price }) => `${name} · ${formatQty(qty)} ${unit} × ${formatUahSign(price)}`)
        .join('\n')
    : undefined

/** Each ФОП has his own. Empty until it has come, or where it fails: the server then numbers the document itself. */
function useProposedNumber(kind: DocumentKind | null, shopId: string) {
  // The number is stored with the shop it was asked for. Right after a change of shop the two
  // differ, so the former shop's number is not shown under the new one.
  const [proposed, setProposed] = useState({ shopId: '', number: '' })
  useEffect(() => {
    const propose = (number: string) => setProposed({ shopId, number })
    // An existing document passes null and asks for nothing, as it has its number already.
    if (kind)
      readNextNumber(kind, shopId).then(
        ({ number }) => propose(number),
        () => propose(''),
      )
  }, [kind, shopId])
  return proposed.shopId === shopId ? proposed.number : ''
}

interface Props {
  kind: DocumentKind
  /** None: a new one. */
  document?: ProductionDocumentRecord
  /**
   * Receives what identifies the saved document, so the caller can open it.
   */
  onSaved: (document: Made) => void
  onClose: () => void
}
export function ProductionDocumentEditor({ kind, document, onSaved, onClose }: Props) {
  const { draft, first, bind, change, isDirty } = useDraft(() => documentDraft(document))
  const { shops = [], error: shopsError } = useShops()
  // Only null lets the starting shop in. An empty string means that no shop was deliberately
  // chosen, and `??` keeps it.
  const shopId = draft.shop ?? String(startingShop(shops)?.id ?? '')
  // The empty choice becomes 0 and then undefined, so the goods are searched without a seller.
  const sellerId = Number(shopId) || undefined
  // Lines filled from picked goods depend on the seller, so the answer rewrites them through
  // withGoods. Until it has come, isAsking holds back the submit button; otherwise the lines could
  // be saved just before they change.
  const isAsking = useSellerGoods(sellerId, pickedArticles(draft.lines), (items) =>
    change({ lines: filledAnew(draft.lines, items, withGoods) }),
  )
  const proposedNumber = useProposedNumber(document ? null : kind, shopId)
  const { write, error, setError } = useProductionWrite()

  // The proposal goes on from this year's numbers: an act of 31 December that is made in January leaves its own to the server.
  const isOfThisYear = draft.date.slice(0, 4) === kyivToday().slice(0, 4)
  // A number that the user has cleared is an empty string, not null, so the proposal does not
  // creep back into the field.
  const number = draft.number ?? (isOfThisYear ? proposedNumber : '')
  const shop = shops.find(({ id }) => String(id) === shopId)
  const seller = document?.seller
  // Deleted since, or the list is still on its way.
  const isUnlisted = seller?.shop_id && !shops.some(({ id }) => id === seller.shop_id)
  const { label, title } = DOCUMENT_KINDS[kind]

  async function save() {
    // Shop and number are added here because contentOf sees the draft alone, while both may come
    // from a proposal that the draft does not hold.
    const body = { ...contentOf(draft), doc_type: kind, shop_id: Number(shopId) || null, number: textOrNull(number) }
    if (body.items.length === 0) return setError('Додай хоч одну позицію')
    // Looks at the draft's lines, not at the body's: contentOf has already dropped the half-filled
    // ones, and they would vanish without a word. With one full line and one that has a name but
    // no quantity, the body holds one item and this check stops the save.
    const half = lineProblem(draft.lines, BLANK_LINE, ({ name }) => name)
    if (half) return setError(half)
    await write(() => (document ? overColleagues(body, document) : addDocument(body)), { onDone: onSaved })
  }
  // Prepares three states of the document for saveForm: as it was opened, as it is typed, and as
  // it stands now. What saveForm hands back as the whole is what gets saved.
  async function overColleagues(typed: DocumentBody, document: ProductionDocumentRecord): Promise<Made> {
    // Opened and present states must take the same path as the typed one, with the same trimming
    // and number parsing. Otherwise a mere difference of form, such as a blank note against null,
    // would look like a change.
    const bodyOf = (filled: typeof first): DocumentBody => ({
      ...contentOf(filled),
      doc_type: kind,
      shop_id: Number(filled.shop) || null,
      number: textOrNull(filled.number ?? ''),
    })
    // Having no shop is a real choice in the list, so null is worded just as it is there.
    const shopText = (id: unknown) => shops.find((one) => one.id === id)?.name ?? '— без реквізитів —'
    const textOf = (field: string, value: unknown) => (field === 'shop_id' ? shopText(value) : valueText(field, value))
    const names = { ...DOCUMENT_FIELDS, buyer_name: BUYER_LABELS[kind] }
    const record = documentAt(document.id, (now) => bodyOf(documentDraft(now)))
    await saveForm(record, { opened: bodyOf(first), typed, names, textOf }, (whole) => saveDocument(document.id, whole))
    return document
  }

  // The note about sales stands only over a new invoice or waybill. The shop list gets an extra
  // option for a seller it lacks, so that the select can still show the document's own value. The
  // total is worked out from the draft at each render and so follows the typing.
  return (
    <FormDialog
      isFinal
      icon={FileText}
      title={document ? `${title} № ${document.number}` : `Новий: ${label.toLowerCase()}`}
      subtitle="Реквізити продавця підтягуються з обраного ФОП"
      maxWidth={620}
      submitLabel={document ? 'Зберегти' : 'Створити'}
      busyLabel="…"
      canSubmit={!isAsking}
      {...{ isDirty, error, onClose }}
      onSubmit={save}
    >
      {!document && kind !== 'act' && (
        <NoSaleNote paper={kind === 'waybill' ? 'Така накладна' : 'Такий рахунок'}>
          Щоб продати товар, створіть замовлення й випишіть документ із його картки.
        </NoSaleNote>
      )}
      <div className="prod-fields" data-first="wide">
        <SelectField
          label="ФОП (продавець)"
          problem={shopsError && shops.length === 0 ? 'Не вдалося завантажити ФОПи' : null}
          options={[
            ['', '— без реквізитів —'],
            ...shops.map(({ id, name }) => [String(id), name] as const),
            ...(isUnlisted ? [[String(seller.shop_id), seller.name || '—'] as const] : []),
          ]}
          value={shopId}
          onChange={(chosen) => change({ shop: chosen })}
        />
        <TextField label="Номер" placeholder="авто" value={number} onChange={(typed) => change({ number: typed })} />
        <Field label="Дата" className="prod-date">
          {(control) => <DateField {...control} {...bind('date')} />}
        </Field>
      </div>
      {shop && !shop.edrpou && (
        <Note tone="warning">
          У цього ФОП не заповнені реквізити (ЄДРПОУ, IBAN) — додай їх у{' '}
          <ShopCardLink focus="requisites" shopId={shop.id}>
            Налаштування → ФОПи
          </ShopCardLink>
          , щоб вони були в документі.
        </Note>
      )}
      <div className="prod-fields" data-first="wide">
        <TextField
          label={BUYER_LABELS[kind]}
          placeholder="ТОВ / ФОП / ПІБ"
          autoFocus={!document && !NO_AUTO_KEYBOARD}
          {...bind('buyer')}
        />
        <TextField label="ЄДРПОУ/ІПН" placeholder="—" {...bind('buyerCode')} />
      </div>
      <TextField label="Адреса покупця" placeholder="—" {...bind('buyerAddress')} />
      <LineEditor
        label="Позиції"
        lines={draft.lines}
        blank={BLANK_LINE}
        addLabel="Додати позицію"
        onChange={(lines) => change({ lines })}
      >
        {(line, changeLine) => <DocumentLine line={line} shopId={sellerId} onChange={changeLine} />}
      </LineEditor>
      <div className="prod-fields">
        <AmountField label="ПДВ, %" placeholder="0" {...bind('vat')} />
        <TextField label="Примітка" placeholder="Договір, умови…" className="prod-long" {...bind('note')} />
      </div>
      <TotalBox label={isBlank(draft.vat) ? 'Усього' : 'Усього з ПДВ'}>{formatUahSign(totalOf(draft))}</TotalBox>
    </FormDialog>
  )
}
