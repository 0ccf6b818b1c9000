/*
 * Connects a shop to Meest and keeps the sender that its parcels leave from. The card loads the
 * settings once it is opened and hands them to a form, whose typed texts live in `useCardTexts`
 * beside the stored ones. Saving, testing and disconnecting go through one `useCardWrite`, so they
 * never overlap. A save compares the form as opened, as typed and as stored now, then gives the
 * result back to the fields and empties the secret ones.
 */
import { useEffect, useRef, useState } from 'react'
import { readProblemText } from '@/core/api/readProblemText'
import { MEEST_API_EMAIL, shownAddress } from '@/core/outside'
import { CARRIERS } from '@/core/vocab/carriers'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { RetryButton } from '@/ui_kit/RetryButton'
import { saveForm } from '@/ui_kit/saveForm'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { ActionButton, useCardWrite } from '../cardWrite'
import { MeestBranchPicker } from '../MeestBranchPicker'
import type { MeestBranchRecord, MeestChange, MeestCheck, MeestSettingsRecord } from '../shopsContract'
import { disconnectMeest, meestBranch, meestPart, saveMeest, testMeest, useMeestSettings } from '../shopsData'

export function MeestCard({ shop }: ShopCardProps) {
  const [isOpen, setOpen] = useState(false)
  // With null in place of the id until the card is first opened. `isOpen` is never set back, so
  // the settings stay in use after that.
  const { data: settings, error, mutate } = useMeestSettings(isOpen ? shop.id : null)
  // The loaded settings win, even when they say false; the shop's own flag only bridges the time
  // before they arrive.
  const isConnected = settings?.connected ?? shop.has_meest
  // Either source is enough here. A branch saved a moment ago counts although the shop record
  // still says there is no sender.
  const hasSender = shop.has_meest_sender || Boolean(settings?.sender.branch_id)
  const connectedSummary = hasSender ? 'Підключено' : 'Доступ є — заповніть відправника'
  return (
    <ConnectionCard
      brand="meest"
      title="Meest ПОШТА"
      subtitle="Накладні Meest для замовлень Prom і сайту"
      isConnected={isConnected}
      summary={isConnected ? connectedSummary : 'Не налаштовано'}
      expandLabel={isConnected ? 'Змінити' : 'Підключити'}
      onExpand={() => setOpen(true)}
    >
      {settings ? (
        <MeestForm shopId={shop.id} settings={settings} />
      ) : error ? (
        <>
          <ErrorNote error={readProblemText(error)} />
          <RetryButton onRetry={() => mutate()} />
        </>
      ) : (
        <div className="ov-skel shop-card-waiting" />
      )}
    </ConnectionCard>
  )
}

/**
 * The flat shape, with the branch as two separate fields. `formOf` turns it into the shape that is
 * compared on saving.
 */
type Texts = Required<MeestChange>
/** Secrets are never told: nothing typed there leaves them as they are. */
const NO_ACCESS = { login: '', password: '', api_token: '' }
/**
 * The login starts empty as well, though the settings tell it: the form shows it as a placeholder.
 * So a freshly opened form has no unsaved text, and an empty access field means no change.
 */
const storedTexts = ({ contract_id, sender }: MeestSettingsRecord): Texts => ({
  ...NO_ACCESS,
  contract_id,
  sender_name: sender.name,
  sender_phone: sender.phone,
  sender_branch_id: sender.branch_id,
  sender_branch_label: sender.branch_label,
})
/** A branch is one choice, whatever it is made of. */
const formOf = ({ sender_branch_id: id, sender_branch_label: label, ...texts }: Texts) => ({
  ...texts,
  branch: { id, label },
})
/**
 * Keyed by the fields of `formOf`, not of `Texts`, so the branch has one name for its id and label
 * together. The access fields have no entry.
 */
const NAMES = { contract_id: 'Номер договору', sender_name: 'ПІБ', sender_phone: 'Телефон', branch: 'Відділення' }
/**
 * The branch is an object and needs its label to be readable, or a dash when none is chosen. The
 * other fields get undefined, which leaves their value without a text of its own.
 */
const textOf = (field: string, value: unknown) =>
  field === 'branch' ? (value as MeestBranchRecord).label || '—' : undefined

function MeestForm({ shopId, settings }: { shopId: number; settings: MeestSettingsRecord }) {
  const { connected, login, has_password, has_token } = settings
  const { texts, saved, isUnsaved, field, markSaved } = useCardTexts(storedTexts(settings))
  /** Nothing to lose: it is only sent along. */
  const [suggestion, setSuggestion] = useState<MeestBranchRecord | null>(null)
  // What the last action reported on success. Failures are kept apart, in `write.error`.
  const [note, setNote] = useState<string | null>(null)
  const write = useCardWrite()
  // The input inside the branch picker. It is null while the picker is not rendered, which is the
  // case until Meest is connected.
  const search = useRef<HTMLInputElement>(null)

  // A chosen branch rules out the suggestion, and with it the request below.
  const suggested = texts.sender_branch_id ? undefined : settings.suggested_branch_id
  // The settings bring only the id of the suggested branch, so its label has to be fetched. If
  // that fails, the form just makes no offer.
  useEffect(() => {
    if (!suggested) return
    let isGone = false
    meestBranch(shopId, suggested)
      .then((found) => found && !isGone && setSuggestion(found))
      .catch(() => {})
    return () => {
      // An answer that comes after the form has gone, or after the shop or the suggestion has
      // changed, must not set the state.
      isGone = true
    }
  }, [shopId, suggested])
  // `suggestion` stays in the state after a branch is picked, so it counts only while `suggested`
  // still holds.
  const offered = suggested ? suggestion : null

  // Two updates in a row are fine: `onChange` builds on the latest texts, so the label does not
  // undo the id.
  function pick({ id, label }: MeestBranchRecord) {
    field('sender_branch_id').onChange(id)
    field('sender_branch_label').onChange(label)
  }
  // Runs one action and shows the text it returns; null shows none. When `work` throws, `setNote`
  // is not reached, so the old note stays cleared and only the error is seen.
  const act = (action: string, work: () => Promise<string | null>) => {
    setNote(null)
    void write.run(action, async () => setNote(await work()))
  }
  const save = () => {
    // Text left in the search means a branch was looked for but perhaps not picked. Nothing is
    // sent then, and the focus goes to that field.
    if (search.current?.value.trim()) return search.current.focus()
    act('save', async () => {
      // The password goes as typed, since a space may belong to it.
      const typed = formOf({ ...texts, login: texts.login.trim(), api_token: texts.api_token.trim() })
      // Saving accepts the offer. With no branch stored and a suggested id of 17, `opened` has an
      // empty id and `typed` has 17, so the branch counts as a change. That is also why an offer
      // alone enables the save button.
      if (offered) typed.branch = { id: offered.id, label: offered.label }
      // `saved` rather than `settings`: where a colleague changed the same field, it still holds
      // the older text, and the difference shows.
      const form = { opened: formOf(saved), typed, names: NAMES, textOf }
      // The stored settings pass through the same two functions as the form, so all three states
      // have the same fields.
      const { whole } = await saveForm(
        meestPart(shopId, (now) => formOf(storedTexts(now))),
        form,
        (_, changes) => {
          // Splits the branch into its two fields again. When it has not changed, neither is sent.
          const { branch, ...change } = changes
          const { id, label } = branch ?? {}
          return saveMeest(shopId, { ...change, ...(branch && { sender_branch_id: id, sender_branch_label: label }) })
        },
      )
      const { branch, ...others } = whole
      // `NO_ACCESS` comes after `others`, so the secrets are emptied whatever `whole` holds. A
      // password `abc` that was sent disappears; if it became `abcd` during the request,
      // `markSaved` keeps it and the card stays unsaved.
      markSaved({ ...others, ...NO_ACCESS, sender_branch_id: branch.id, sender_branch_label: branch.label })
      return 'Збережено'
    })
  }
  // Checks what is typed without storing it, so the texts remain unsaved. An empty field goes as
  // null; on a connected shop all three may be null.
  const test = () =>
    act('test', async () =>
      checkText(
        await testMeest(shopId, {
          login: texts.login.trim() || null,
          password: texts.password || null,
          api_token: texts.api_token.trim() || null,
        }),
      ),
    )
  const disconnect = () => {
    // Asked before `act`, so that a refusal leaves the present note and error alone.
    if (!confirm('Відʼєднати Meest? Логін, пароль і токен буде стерто, відправник залишиться.')) return
    act('off', async () => {
      await disconnectMeest(shopId)
      return null
    })
  }
  // A connected shop can be tested with nothing typed. Otherwise it takes a token, or a login
  // together with a password; a login alone keeps the button disabled.
  const canTest = connected || Boolean(texts.api_token.trim() || (texts.login.trim() && texts.password))

  return (
    <>
      {connected ? (
        <p className="shop-hint">
          Збережено:{' '}
          {login && (
            <>
              логін <b>{login}</b>
              {has_password && ' і пароль'}
            </>
          )}
          {login && has_token && ', '}
          {has_token && 'токен'}
        </p>
      ) : (
        <div className="shop-note">
          <b>Де взяти доступ:</b>
          <p>• Логін і пароль для API дає ваш менеджер Meest (або напишіть на {MEEST_API_EMAIL}).</p>
          <p>
            • Токен — у бізнес-кабінеті Meest ({shownAddress(CARRIERS.meest.cabinet)}) → Налаштування → API інтеграції →
            «Укласти договір».
          </p>
          <p>Досить чогось одного. Для замовлень Розетки Meest працює через Розетку — тут не потрібно.</p>
        </div>
      )}
      <div className="shop-pair">
        <TextField
          label="Логін API"
          autoCapitalize="off"
          placeholder={login || 'логін від Meest'}
          {...field('login')}
        />
        <TextField
          label="Пароль"
          type="password"
          autoComplete="new-password"
          placeholder={has_password ? 'збережено' : 'пароль'}
          {...field('password')}
        />
      </div>
      <TextField
        label={`або токен з ${shownAddress(CARRIERS.meest.cabinet)}`}
        isMono
        placeholder={has_token ? 'збережено — вставте новий, якщо змінився' : 'необовʼязково, якщо є логін і пароль'}
        {...field('api_token')}
      />
      <TextField
        label="Номер договору (contractID), якщо дав менеджер"
        placeholder="необовʼязково"
        {...field('contract_id')}
      />
      <h5>Відправник</h5>
      <TextField label="ПІБ повністю" placeholder="Прізвище Імʼя По батькові" {...field('sender_name')} />
      <TextField label="Телефон" type="tel" placeholder="067 123 45 67" {...field('sender_phone')} />
      <h5>Відділення, з якого відправляєте</h5>
      {connected ? (
        <MeestBranchPicker
          shopId={shopId}
          value={offered?.id ?? texts.sender_branch_id}
          label={offered ? `${offered.label}${SUGGESTED}` : texts.sender_branch_label}
          onPick={pick}
          search={search}
        />
      ) : (
        <p className="shop-hint">Спершу збережіть доступ — тоді зʼявиться пошук відділень.</p>
      )}
      <ErrorNote error={write.error} />
      {note && <output className="shop-good">{note}</output>}
      <div className="shop-actions">
        <ActionButton write={write} action="save" label="Зберегти" disabled={!(isUnsaved || offered)} onPress={save} />
        <ActionButton
          write={write}
          action="test"
          label="Перевірити"
          busyLabel="Перевіряю…"
          look="plain"
          disabled={!canTest}
          onPress={test}
        />
        {connected && (
          <ActionButton
            write={write}
            action="off"
            label="Відʼєднати"
            busyLabel="Відʼєдную…"
            look="danger"
            onPress={disconnect}
          />
        )}
      </div>
    </>
  )
}
/**
 * Added only to the label shown in the picker. `save` takes the label from `offered`, so this
 * ending is never stored.
 */
const SUGGESTED = ' — з ваших замовлень Prom, натисніть «Зберегти»'

/**
 * Joins up to three parts. With an empty message, `allowed_cod` false and no contract error, it
 * gives the standard success text followed by the warning. Only an explicit false warns: a missing
 * value says nothing about cash on delivery.
 */
function checkText({ message, allowed_cod, contract_error }: MeestCheck): string {
  const cod = allowed_cod === false ? '. Увага: за вашим договором накладений платіж вимкнено' : ''
  const contract = contract_error ? `. Номер договору Meest не прийняв: ${contract_error}` : ''
  return `${message || 'Доступ до Meest працює'}${cod}${contract}`
}
