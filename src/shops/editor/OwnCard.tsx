/*
 * Building blocks for the editor's cards that keep their keys in the shared draft: the card's
 * frame, its text fields, and the buttons that save or unlink it. Fields write each key press into
 * the draft, and the buttons read it from there by cardKey, so fields and buttons pass each other
 * nothing. CARD_FIELDS decides which fields a card saves or erases. After either, the editor is
 * told through onSaved, unless the save button was given a next step of its own.
 */
import { Check } from 'lucide-react'
import type { ComponentProps } from 'react'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Field, TextField } from '@/ui_kit/Field'
import { ConnectionCard } from '../ConnectionCard'
import { ActionButton } from '../cardWrite'
import { foreignKeyText } from '../credentials'
import { ShownPassword } from '../ShownPassword'
import { saveShopFields } from '../shopsData'
import { useEditor, useEditorWrite } from './context'
import { CARD_FIELDS, type CredentialField, type OwnCard, useDraftFact, useDraftText, useShopDraft } from './draft'

/**
 * isConnected and summary are taken out because KeyCard derives both from isStored; all other
 * props of ConnectionCard pass through unchanged.
 */
interface KeyCardProps extends Omit<ComponentProps<typeof ConnectionCard>, 'isConnected' | 'summary'> {
  cardKey: OwnCard
  /** Whether the server has its keys, and how the folded card says so. */
  isStored: boolean
  storedText: string
  /** The marketplace as it reads after "Відключити", while there is something to unlink. */
  unlinkTitle?: string | false
  /**
   * Handed to the unlink button, which is drawn only with an unlinkTitle.
   */
  onUnlinked?: () => void
}
/** A card with keys of the editor: it saves them, and takes them back. */
export function KeyCard({ cardKey, isStored, storedText, unlinkTitle, onUnlinked, children, ...looks }: KeyCardProps) {
  return (
    <ConnectionCard {...looks} isConnected={isStored} summary={isStored ? storedText : 'Не налаштовано'}>
      {children}
      <div className="shop-actions">
        <CardSaveButton cardKey={cardKey} />
        {unlinkTitle && <UnlinkMarketplaceButton cardKey={cardKey} title={unlinkTitle} onDone={onUnlinked} />}
      </div>
    </ConnectionCard>
  )
}

/**
 * The props of an input without value and onChange, which come from the draft field named here.
 */
type Bound<P> = Omit<P, 'value' | 'onChange'> & { field: CredentialField }

/** A credential of the editor. Typing re-renders this field alone. */
export function KeyField({
  field,
  ownPrefix,
  ...props
}: Bound<ComponentProps<typeof TextField>> & { ownPrefix?: Parameters<typeof foreignKeyText>[1] }) {
  const [text, setText] = useDraftText(field)
  // isMono stands before the spread, so a caller can switch it off; value, onChange and problem
  // stand after it, so a caller can't replace them. The check for a foreign key runs again with
  // each change of the text.
  return <TextField isMono {...props} value={text} onChange={setText} problem={foreignKeyText(text, ownPrefix)} />
}

interface LoginProps {
  login: CredentialField
  password: CredentialField
  /**
   * Puts the tick beside the email and makes the password's placeholder ask for a new one. The
   * password starts empty even when one is stored, since the draft fills in only texts that the
   * server gives back.
   */
  isStored: boolean
  placeholder: string
  type?: 'email'
}
/** Login and password of a marketplace's cabinet. */
export function LoginFields({ login, password, isStored, placeholder, type }: LoginProps) {
  const [loginText, setLogin] = useDraftText(login)
  const [passwordText, setPassword] = useDraftText(password)
  return (
    <div className="shop-pair">
      <TextField
        label={<>Email {isStored && <span className="shop-stored">✓</span>}</>}
        type={type}
        autoCapitalize="off"
        placeholder={placeholder}
        value={loginText}
        onChange={setLogin}
      />
      <Field label="Пароль">
        {(control) => (
          <ShownPassword
            {...control}
            placeholder={isStored ? 'новий пароль' : 'пароль'}
            value={passwordText}
            onChange={setPassword}
          />
        )}
      </Field>
    </div>
  )
}

interface SaveProps {
  cardKey: OwnCard
  label?: string
  /** What to go on with, in place of leaving the editor. */
  onSaved?: () => unknown
}
/** Saves the card's own fields, and nothing else of the shop. */
export function CardSaveButton({ cardKey, label = 'Зберегти', onSaved }: SaveProps) {
  const editor = useEditor()
  const { shop, isSavingAll, saveAll } = editor
  const draft = useShopDraft()
  // The card's key names the writer, so an error shows at this button until another card, the
  // unlink button or the footer begins a write.
  const write = useEditorWrite(cardKey)
  // Blanks around a key don't count, so a token field holding only spaces leaves the button
  // disabled. A login filled in from the stored shop does count.
  const hasText = useDraftFact((texts) => texts.hasText(cardKey))

  const save = () => {
    // Without a shop there is no id to save to, so the footer's save creates it and sends the
    // whole draft. That is why isSavingAll disables this button only for a new shop.
    if (!shop) return saveAll()
    void write.run(
      'save',
      async () => {
        // save gives what was really sent, and clearSaved empties a secret only if the field still
        // holds that. If 'abc' was sent and the field reads 'abcd' by now, it stays. When save
        // fails, nothing is cleared.
        draft.clearSaved(cardKey, await draft.save(shop.id, CARD_FIELDS[cardKey]))
        // The editor's own onSaved leaves the editor only when nothing typed is unsaved, so text
        // in another card keeps it open.
        await (onSaved ?? editor.onSaved)()
      },
      'Помилка',
    )
  }
  return (
    <>
      <ErrorNote error={write.error} />
      <ActionButton
        write={write}
        action="save"
        label={<Checked text={label} />}
        doneLabel={<Checked text="Збережено" />}
        disabled={!hasText || (!shop && isSavingAll)}
        onPress={save}
      />
    </>
  )
}

const Checked = ({ text }: { text: string }) => (
  <>
    <Check size={15} strokeWidth={2.2} />
    {text}
  </>
)

interface UnlinkProps {
  cardKey: OwnCard
  /** The marketplace as it reads after "Відключити". */
  title: string
  /**
   * Runs once the server has taken the change, before onSaved, which may close the editor.
   */
  onDone?: () => void
}
/** Erases the card's credentials, at the second press. */
function UnlinkMarketplaceButton({ cardKey, title, onDone }: UnlinkProps) {
  const { shop, onSaved } = useEditor()
  const draft = useShopDraft()
  // A name apart from the save button's, else both would show their errors at the same time.
  const write = useEditorWrite(`${cardKey}:unlink`)
  // The draft holds one card's key here, so asking on a second card takes back the question on the
  // first.
  const isAsking = useDraftFact((texts) => texts.unlinking === cardKey)
  // Nothing is stored yet that could be unlinked. The return has to stay below the hooks, which
  // must run in the same order on each render.
  if (!shop) return null

  const unlink = async () => {
    await write.run(
      'unlink',
      async () => {
        // Sent directly and not through draft.save, which turns an emptied field into null, and
        // null keeps what is stored.
        await saveShopFields(shop.id, Object.fromEntries(CARD_FIELDS[cardKey].map((field) => [field, ''])))
        // Drops what was typed in this card as well. It comes before onSaved, because leftover
        // text would count as unsaved and hold the editor open.
        draft.clear(cardKey)
        onDone?.()
        onSaved()
      },
      'Помилка',
    )
    // Takes the question back after the write, so the next press asks again.
    draft.askToUnlink('')
  }
  return (
    <>
      <ErrorNote error={write.error} />
      {isAsking && (
        <p className="shop-warning">
          {title} перестане синхронізуватися з цим ФОПом: нові замовлення, статуси й залишки більше не підтягуються і не
          передаються. Уже завантажені замовлення лишаться в історії. Підключити знову — вставити ключ і зберегти.
        </p>
      )}
      <ActionButton
        write={write}
        action="unlink"
        label={isAsking ? `Так, відключити ${title}` : `Відключити ${title} від цього ФОПа`}
        busyLabel="Відключаю…"
        look={isAsking ? 'danger' : 'quiet'}
        onPress={() => (isAsking ? void unlink() : draft.askToUnlink(cardKey))}
      />
      {isAsking && (
        <Button size="lg" kind="ghost" className="shop-action" onClick={() => draft.askToUnlink('')}>
          Скасувати
        </Button>
      )}
    </>
  )
}
