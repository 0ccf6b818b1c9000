import { Pencil, Plus } from 'lucide-react'
import { useCallback, useMemo, useRef, useState } from 'react'
import { useKnown } from '@/core/api/useKnown'
import type { ShopEditorFocus } from '@/core/events'
import { pickLang } from '@/core/lang'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import type { ShopRecord } from '@/core/shop'
import { useMayLeave, useUnsaved } from '@/core/unsaved'
import { useIsGone } from '@/core/useIsGone'
import { Button } from '@/ui_kit/Button'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { useClosing } from '@/ui_kit/useClosing'
import { NewShop } from '../newShop'
import type { ShopFields } from '../shopsContract'
import { lacksNpSender, readShops } from '../shopsData'
import { AfterSaving } from './AfterSaving'
import { EditorContext, useEditorWrite } from './context'
import { DraftContext, OWN_CARDS, ShopDraft, useShopDraft } from './draft'
import { EditorCards } from './EditorCards'
import { EditorFooter } from './EditorFooter'
import { NameFields } from './NameFields'
import { SetupHelp } from './SetupHelp'
import { useAskedCard } from './useAskedCard'
import './ShopEditor.css'

const npSettingsDialog = loadable(() => import('@/waybills/NpSettingsDialog'))

interface Props {
  /** null: a new shop. */
  shop: ShopRecord | null
  /** Left without saving. */
  onClose: () => void
  onSuccess: () => void
  embedded?: boolean
  /** Goes on with the shop that was just created: always when embedded, else while there is unsaved text. */
  onCreated?: (shop: ShopRecord) => void
  focus?: ShopEditorFocus | null
  /** Opened for that card alone. */
  isErrand?: boolean
}

/** One ФОП: its name, and a card for each service that it can be connected to. */
export function ShopEditor(props: Props) {
  const [draft] = useState(() => new ShopDraft(props.shop))
  return (
    <DraftContext value={draft}>
      <Editor {...props} />
    </DraftContext>
  )
}

const NO_NAME = "Назва обов'язкова"
/** A bank's token or the requisites would else pass for saved, too. */
const CARDS_LEFT = 'Збережено не все. Те, що введено в картках вище, зберігає кнопка в самій картці.'

/** So long "Збережено" is to be read before the editor closes. */
const SAVED_MS = 650

function Editor({ shop, onClose, onSuccess, embedded = false, onCreated, focus = null, isErrand = false }: Props) {
  const draft = useShopDraft()
  const write = useEditorWrite('editor')
  const others = useKnown('/api/shops')?.shops
  const [newShop] = useState(() => new NewShop())
  const [isFinished, setFinished] = useState(false)
  /** Opened by its entry, or as the next step after the key was saved. */
  const [npSettings, setNpSettings] = useState<'asked' | 'next' | null>(
    // Whoever comes for Nova Poshta and has the key already lacks only the sender.
    isErrand && focus === 'np' && shop?.has_np && !shop.has_np_sender ? 'next' : null,
  )
  const [parentId, setParentId] = useState('')
  const nameField = useRef<HTMLInputElement>(null)
  const askedCard = useAskedCard(focus, shop)

  const leaving = useRef<() => void>(undefined)
  const { isOpen, close } = useClosing(() => leaving.current?.())
  const leave = (then: () => void) => {
    // A save may end after the editor was left; what is open by then is another one.
    if (leaving.current) return
    leaving.current = then
    if (embedded) then()
    else close()
  }
  // In the settings it is a part of their page, else a dialog that knows by itself.
  useUnsaved(embedded && draft.hasUnsaved)
  const mayLeave = useMayLeave()
  const handleClose = () => leave(onClose)
  /** A saved card ends the editor, unless that would lose something typed. */
  const handleSaved = () => {
    if (!draft.hasUnsaved()) leave(onSuccess)
  }

  const fieldsNow = () => ({ ...draft.fields(), name: draft.text('name').trim() })
  async function saveKnown(known: ShopRecord) {
    const fields = await draft.save(known.id)
    goOn(fields, Boolean(fields.np_api_key) && (await lacksNpSender(known)))
  }
  async function saveNew() {
    const sent = draft.snapshot()
    const fields = fieldsNow()
    const start = parentId ? { same_fop_as: Number(parentId) } : {}
    const created = await newShop.save(fields, start, others ?? (await readShops()))
    draft.markSaved(sent)
    if (leaving.current) return
    const lacksSender = Boolean(fields.np_api_key)
    const isOver = !embedded && !lacksSender && !draft.hasUnsaved()
    if (isOver || !onCreated || !created) return goOn(fields, lacksSender)
    // After the sender come the cards that were promised for after saving: the editor stays.
    if (lacksSender) setNpSettings('asked')
    // Without the new shop's id the next save would create it once more.
    onCreated(created)
  }
  /** After a save the editor ends, or leads to what is still missing. */
  function goOn(fields: ShopFields, lacksSender: boolean) {
    if (!lacksSender && !draft.hasUnsaved()) {
      setFinished(true)
      setTimeout(() => leave(onSuccess), SAVED_MS)
      return
    }
    for (const card of OWN_CARDS) draft.clearSaved(card, fields)
    if (lacksSender) setNpSettings('next')
    if (draft.hasUnsavedCards()) throw new Error(CARDS_LEFT)
  }
  const saveAll = () => {
    if (isFinished) return
    if (draft.text('name').trim()) return void write.run('save', () => (shop ? saveKnown(shop) : saveNew()), 'Помилка')
    write.setError(NO_NAME)
    nameField.current?.focus()
  }

  const actions = useRef({ saveAll, handleSaved })
  actions.current = { saveAll, handleSaved }
  const isGone = useIsGone()
  // A card may be answered when another shop's editor is open by now.
  const onSaved = useCallback(() => isGone.current || actions.current.handleSaved(), [isGone])
  const isSavingAll = write.running !== null
  // Cards re-render when the shop or the running save changes, not with every state of this frame.
  const place = useMemo(
    () => ({
      shop,
      isSavingAll,
      saveAll: () => actions.current.saveAll(),
      onSaved,
      openNpSettings: () => setNpSettings('asked'),
      goOnToSender: () => setNpSettings('next'),
    }),
    [shop, isSavingAll, onSaved],
  )

  const title = shop ? pickLang('Редагувати ФОП', 'Edit business') : pickLang('Додати ФОП', 'Add business')
  const body = (
    <EditorContext value={place}>
      {/* What is typed once everything is saved would go with the editor. */}
      <div className="shop-editor-body kx-glass-scope" data-kept inert={isFinished}>
        <SetupHelp shop={shop} />
        <NameFields
          shop={shop}
          field={nameField}
          isMissing={write.error === NO_NAME}
          parentId={parentId}
          onParentId={setParentId}
        />
        <EditorCards shop={shop} askedCard={askedCard} onSaved={onSaved} />
        {!shop && <AfterSaving />}
      </div>
      <EditorFooter write={write} shop={shop} isFinished={isFinished} onClose={handleClose} onSave={saveAll} />
    </EditorContext>
  )

  return (
    <>
      {embedded ? (
        <div className="shop-editor" data-embedded>
          <div className="shop-editor-head">
            <Button onClick={() => mayLeave() && handleClose()}>{pickLang('← Назад', 'Back')}</Button>
            <h2>{title}</h2>
          </div>
          {body}
        </div>
      ) : (
        <LiquidGlassModal
          open={isOpen}
          onClose={handleClose}
          isDirty={draft.hasUnsaved}
          hidden={npSettings !== null}
          fullscreen
          zIndex={1500}
        >
          <LGHeader
            icon={shop ? Pencil : Plus}
            title={title}
            subtitle={
              shop
                ? pickLang('Залиш поле пустим — не зміниться', 'Leave a field empty to keep it unchanged')
                : pickLang('Назва + хоча б один ключ для синку', 'Name + at least one sync key')
            }
            onClose={handleClose}
          />
          <div className="shop-editor">{body}</div>
        </LiquidGlassModal>
      )}
      {npSettings && shop && (
        <LazyPart
          part={npSettingsDialog}
          shopId={shop.id}
          onClose={() => {
            setNpSettings(null)
            if (npSettings === 'next') handleSaved()
          }}
        />
      )}
    </>
  )
}
