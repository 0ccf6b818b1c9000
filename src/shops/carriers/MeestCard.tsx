import { useEffect, useRef, useState } from 'react'
import { readProblemText } from '@/core/api/readProblemText'
import { MEEST_API_EMAIL, shownAddress } from '@/core/outside'
import { CARRIERS } from '@/core/vocab/carriers'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { RetryButton } from '@/ui_kit/RetryButton'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useUnsavedCard } from '../cardTexts'
import { ActionButton, useCardWrite } from '../cardWrite'
import { MeestBranchPicker } from '../MeestBranchPicker'
import type { MeestBranchRecord, MeestChange, MeestCheck, MeestSettingsRecord } from '../shopsContract'
import { meestBranch, saveMeest, testMeest, useMeestSettings } from '../shopsData'

export function MeestCard({ shop }: ShopCardProps) {
  const [isOpen, setOpen] = useState(false)
  const { data: settings, error, mutate } = useMeestSettings(isOpen ? shop.id : null)
  const isConnected = settings?.connected ?? shop.has_meest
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

interface Texts {
  login: string
  password: string
  api_token: string
  /** undefined: as stored. */
  contract_id?: string
  sender_name?: string
  sender_phone?: string
}
const UNTOUCHED: Texts = { login: '', password: '', api_token: '' }
interface PickedBranch extends MeestBranchRecord {
  isSuggested?: boolean
}

function MeestForm({ shopId, settings }: { shopId: number; settings: MeestSettingsRecord }) {
  const { connected, login, has_password, has_token, sender } = settings
  const [texts, setTexts] = useState(UNTOUCHED)
  const [branch, setBranch] = useState<PickedBranch | null>(null)
  const [note, setNote] = useState<string | null>(null)
  const write = useCardWrite()
  const search = useRef<HTMLInputElement>(null)

  const suggested = branch || sender.branch_id ? undefined : settings.suggested_branch_id
  useEffect(() => {
    if (!suggested) return
    let isGone = false
    meestBranch(shopId, suggested)
      .then((found) => {
        if (found && !isGone) setBranch((picked) => picked ?? { ...found, isSuggested: true })
      })
      .catch(() => {})
    return () => {
      isGone = true
    }
  }, [shopId, suggested])

  const change = changeOf(texts, branch)
  const isChanged = Object.keys(change).length > 0
  // A suggestion is nothing to lose.
  useUnsavedCard(Object.keys(changeOf(texts, branch?.isSuggested ? null : branch)).length > 0)

  const put = (name: keyof Texts) => (text: string) => setTexts((known) => ({ ...known, [name]: text }))
  const act = (action: string, work: () => Promise<string | null>) => {
    setNote(null)
    void write.run(action, async () => setNote(await work()))
  }
  const save = () => {
    if (search.current?.value.trim()) return search.current.focus()
    act('save', async () => {
      await saveMeest(shopId, change)
      // What was typed while it was on its way stays.
      setTexts((now) => (now === texts ? UNTOUCHED : now))
      setBranch((now) => (now === branch ? null : now))
      return 'Збережено'
    })
  }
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
    if (!confirm('Відʼєднати Meest? Логін, пароль і токен буде стерто, відправник залишиться.')) return
    act('off', async () => {
      await saveMeest(shopId, { disconnect: true })
      return null
    })
  }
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
          value={texts.login}
          onChange={put('login')}
        />
        <TextField
          label="Пароль"
          type="password"
          autoComplete="new-password"
          placeholder={has_password ? 'збережено' : 'пароль'}
          value={texts.password}
          onChange={put('password')}
        />
      </div>
      <TextField
        label={`або токен з ${shownAddress(CARRIERS.meest.cabinet)}`}
        isMono
        placeholder={has_token ? 'збережено — вставте новий, якщо змінився' : 'необовʼязково, якщо є логін і пароль'}
        value={texts.api_token}
        onChange={put('api_token')}
      />
      <TextField
        label="Номер договору (contractID), якщо дав менеджер"
        placeholder="необовʼязково"
        value={texts.contract_id ?? settings.contract_id}
        onChange={put('contract_id')}
      />
      <h5>Відправник</h5>
      <TextField
        label="ПІБ повністю"
        placeholder="Прізвище Імʼя По батькові"
        value={texts.sender_name ?? sender.name}
        onChange={put('sender_name')}
      />
      <TextField
        label="Телефон"
        type="tel"
        placeholder="067 123 45 67"
        value={texts.sender_phone ?? sender.phone}
        onChange={put('sender_phone')}
      />
      <h5>Відділення, з якого відправляєте</h5>
      {connected ? (
        <MeestBranchPicker
          shopId={shopId}
          value={branch?.id ?? sender.branch_id}
          label={branch ? `${branch.label}${branch.isSuggested ? SUGGESTED : ''}` : sender.branch_label}
          onPick={setBranch}
          search={search}
        />
      ) : (
        <p className="shop-hint">Спершу збережіть доступ — тоді зʼявиться пошук відділень.</p>
      )}
      <ErrorNote error={write.error} />
      {note && <output className="shop-good">{note}</output>}
      <div className="shop-actions">
        <ActionButton write={write} action="save" label="Зберегти" disabled={!isChanged} onPress={save} />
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
const SUGGESTED = ' — з ваших замовлень Prom, натисніть «Зберегти»'

/** Only what was touched; an emptied name, phone or contract is a change as well. */
function changeOf(texts: Texts, branch: MeestBranchRecord | null): MeestChange {
  const { login, password, api_token, ...edited } = texts
  return {
    ...(login.trim() && { login: login.trim() }),
    ...(password && { password }),
    ...(api_token.trim() && { api_token: api_token.trim() }),
    ...edited,
    ...(branch && { sender_branch_id: branch.id, sender_branch_label: branch.label }),
  }
}

function checkText({ message, allowed_cod, contract_error }: MeestCheck): string {
  const cod = allowed_cod === false ? '. Увага: за вашим договором накладений платіж вимкнено' : ''
  const contract = contract_error ? `. Номер договору Meest не прийняв: ${contract_error}` : ''
  return `${message || 'Доступ до Meest працює'}${cod}${contract}`
}
