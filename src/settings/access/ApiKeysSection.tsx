/*
 * Manages the keys by which outside programs reach the account's data: the 1C exchange block, the
 * API address, a form for a new key and the list of existing ones. A new key's full text passes
 * from the form up to the section's state and back down to be shown. The list knows only prefixes,
 * so that state is the one place here that holds the whole key. Revoking a key from the list also
 * clears it from the form if it is the one on display.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { SITE_ORIGIN } from '@/core/ownPages'
import { formatUtcDateTime } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { Loaded, Loading } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import type { ApiKeyRecord } from '../records'
import { ToggleChip } from '../SettingsRow'
import { LineInput, SectionForm } from '../sectionParts'
import { AccessRow } from './AccessRow'
import { createApiKey, revokeApiKey, useApiKeys, useExchange } from './accessData'
import { IntegratorField } from './copyFields'
import { OneCExchangeBlock } from './OneCExchangeBlock'
import './access.css'

/**
 * The id is kept beside the key so that a later revocation can tell whether this is the key on
 * show.
 */
type CreatedKey = { id: number; key: string }

export default function ApiKeysSection() {
  const keys = useApiKeys()
  // Read here just for its loading state; OneCExchangeBlock reads the same settings for itself.
  const exchange = useExchange()
  // Lives here and not in the form because the list's revoke must be able to clear it.
  const [created, setCreated] = useState<CreatedKey | null>(null)

  async function revoke({ id, name }: ApiKeyRecord) {
    // Declining returns before any request, so neither the key nor the form's notice is touched.
    if (!confirm(`Відкликати ключ «${name}»? Програма, що ним користується, одразу втратить доступ.`)) return
    await revokeApiKey(id)
    // Reached only once the revocation has succeeded. The updater form looks at the key shown at
    // that moment, not at the click. With key 7 on show, revoking 5 leaves it there, while
    // revoking 7 removes it.
    setCreated((shown) => (shown?.id === id ? null : shown))
  }

  // It stands above the form for a new key, as high as its log is long.
  if (exchange.isLoading) return <Loading />
  // Only loading holds the section back. If the exchange settings can't be read, the block reports
  // that itself and the keys below remain usable.
  return (
    <div className="settings-stack">
      <p className="settings-quiet">
        Доступ для BAS, 1С чи своєї програми до замовлень, товарів і залишків усіх ФОПів.{' '}
        <a href="/api/" target="_blank" rel="noreferrer">
          Документація
        </a>
      </p>
      <OneCExchangeBlock />
      <IntegratorField label="Адреса API" value={keys.data?.base_url || `${SITE_ORIGIN}/api/v1`} />
      <NewKeyForm created={created} onCreated={setCreated} />
      <h3>Ключі</h3>
      <Loaded read={keys} isEmpty={({ items }) => items.length === 0} empty="Ключів ще немає.">
        {({ items }) => (
          <ul className="settings-items settings-box">
            {items.map((key) => (
              <AccessRow
                key={key.id}
                name={key.name}
                lastUsedAt={key.last_used_at}
                endLabel="Відкликати"
                onEnd={() => revoke(key)}
              >
                <code>{key.prefix}</code> · {key.scopes === 'write' ? 'читання і запис' : 'лише читання'} · створено{' '}
                {formatUtcDateTime(key.created_at)}
              </AccessRow>
            ))}
          </ul>
        )}
      </Loaded>
    </div>
  )
}

function NewKeyForm({ created, onCreated }: { created: CreatedKey | null; onCreated: (key: CreatedKey) => void }) {
  const [name, setName] = useState('')
  // Starts as read-only, so the right to write takes a deliberate click.
  const [mayWrite, setMayWrite] = useState(false)
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'Не вдалося створити ключ' })

  async function create() {
    // Hands the key up first and clears the fields after. If the request fails, the await throws
    // before any of the three steps, and the typed name and chosen right stay for another try. A
    // second key replaces the first on show.
    onCreated(await createApiKey(name.trim(), mayWrite ? 'write' : 'read'))
    setName('')
    setMayWrite(false)
  }
  // A name of spaces alone trims to nothing and gets the hint instead of a request.
  const handleSubmit = () => (name.trim() ? write(create) : setError('Вкажіть назву ключа, наприклад «BAS»'))

  return (
    <SectionForm
      className="settings-stack settings-box"
      aria-label="Новий ключ"
      onSubmit={handleSubmit}
      // Enter after the name would make a key that only reads, before anybody has chosen.
      onKeyDown={enterGoesOn}
    >
      <h3>Новий ключ</h3>
      <div className="settings-wrap">
        <LineInput
          label="Назва ключа"
          className="lg-input access-name"
          placeholder="Назва, напр. «BAS — Облік-Сервіс»"
          maxLength={100}
          value={name}
          onChange={setName}
        />
        <ToggleChip on={!mayWrite} onClick={() => setMayWrite(false)}>
          Лише читання
        </ToggleChip>
        <ToggleChip on={mayWrite} onClick={() => setMayWrite(true)}>
          Читання і запис
        </ToggleChip>
      </div>
      <p className="settings-quiet">
        {mayWrite ? 'Ще й змінює залишки, собівартість і статуси замовлень.' : 'Лише бачить дані — нічого не змінює.'}
      </p>
      <div className="settings-wrap">
        <Button type="submit" size="lg" kind="primary" isBusy={isBusy} busyLabel="Створюю…">
          Створити ключ
        </Button>
      </div>
      <ErrorNote error={error} />
      {created && (
        <>
          <IntegratorField label="Ваш ключ" value={created.key} />
          <Note tone="warning" isNews>
            Збережіть ключ зараз — потім його не видно. Хто має ключ, бачить ваші замовлення й покупців.
          </Note>
        </>
      )}
    </SectionForm>
  )
}
