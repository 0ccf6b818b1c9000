/*
 * Explains how to connect an AI assistant, offers a key for terminal use and lists the connections
 * with a button to end each. The connections answer feeds both the address at the top and the list
 * at the bottom. The address goes on into the terminal block, which builds its command from it.
 * Creating a key or disconnecting an assistant makes accessData refresh that same answer, so the
 * list follows without any state kept here.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { SITE_ORIGIN } from '@/core/ownPages'
import { parseServerDate } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { AccessRow } from './AccessRow'
import { createPersonalKey, disconnectAssistant, useConnections } from './accessData'
import { AssistantField } from './copyFields'

/**
 * Each title serves as both heading and React key, so titles must differ. The sections appear in
 * the order written here.
 */
const INSTRUCTIONS = {
  'Claude (claude.ai або застосунок)':
    'Налаштування → «Конектори» → «Додати власний конектор» → вставте адресу вище → «Підключити». Відкриється Kordyx — натисніть «Дозволити».',
  ChatGPT:
    'Налаштування → «Застосунки й конектори» → «Додатково» → увімкніть режим розробника → «Створити» → вставте адресу, вхід OAuth → «Дозволити» в Kordyx.',
}

export default function AiConnectSection() {
  const connections = useConnections()
  // Until the answer arrives, or if it carries no address, the one built from the site's own
  // origin is shown, so the field and the terminal command are usable from the first render.
  const address = connections.data?.url || `${SITE_ORIGIN}/api/mcp`
  return (
    <div className="settings-stack">
      <p className="settings-quiet">
        Підключіть Kordyx до Claude або ChatGPT — і питайте прямо там: «яка виручка за тиждень по ФОПах», «що докупити»,
        «який викуп на Розетці». ШІ лише читає ваші дані (продажі, склад, викуп, проблеми акаунта) і нічого не змінює.
        Кожен запит видно в «Журналі дій».
      </p>
      <p className="settings-quiet">
        Як це працює: адреса однакова для всіх. Коли ви додаєте її в Claude чи ChatGPT, відкривається вхід у Kordyx — ви
        входите у <b>свій</b> акаунт і натискаєте «Дозволити». Після цього ШІ бачить лише дані цього акаунта. Без входу
        й дозволу адреса нічого не відкриває. Відключити доступ можна будь-коли нижче.
      </p>
      <AssistantField label="Адреса підключення" value={address} />
      {Object.entries(INSTRUCTIONS).map(([title, text]) => (
        <section key={title} className="settings-box">
          <h3>{title}</h3>
          <p className="settings-quiet">{text}</p>
        </section>
      ))}
      <TerminalKey address={address} />
      <h3>Підключені</h3>
      <Loaded read={connections} isEmpty={({ items }) => items.length === 0} empty="Поки нічого не підключено.">
        {({ items }) => (
          <ul className="settings-items settings-box">
            {items.map(({ id, label, created_at, last_used_at }) => (
              <AccessRow
                key={id}
                name={label || 'ШІ-асистент'}
                lastUsedAt={last_used_at}
                endLabel="Відключити"
                onEnd={() => disconnectAssistant(id)}
                asks={{
                  title: `Відключити «${label || 'ШІ-асистент'}»?`,
                  text: 'Він одразу втратить доступ. Щоб повернути його, підключіть асистента заново.',
                  verb: 'Відключити',
                }}
              >
                підключено {parseServerDate(created_at)?.toLocaleDateString('uk-UA')}
              </AccessRow>
            ))}
          </ul>
        )}
      </Loaded>
    </div>
  )
}

/**
 * Has two states: a button while there is no key, then the key with the finished command and a
 * warning to save it. Nothing here leads back from the second to the first, so another key needs a
 * fresh mount.
 */
function TerminalKey({ address }: { address: string }) {
  // The key is held in this state alone. Leaving the section drops it, and the connections list
  // has no field here from which it could be shown again.
  const [key, setKey] = useState('')
  const { write, isBusy, error } = useWrite({ otherwise: 'Не вдалося створити ключ' })
  // The state is set only after the answer is in. A rejected request never gets that far, so the
  // button stays for another try and the error note below it can tell what happened.
  const create = async () => setKey((await createPersonalKey()).key)
  return (
    <section className="settings-stack settings-box">
      <div>
        <h3>Claude Code (термінал)</h3>
        <p className="settings-quiet">Створіть ключ — покажемо його один раз разом з готовою командою.</p>
      </div>
      {key ? (
        <>
          <AssistantField label="Ваш ключ" value={key} />
          <AssistantField
            label="Команда"
            value={`claude mcp add --transport http kordyx ${address} --header "Authorization: Bearer ${key}"`}
          />
          <Note tone="warning" isNews>
            Збережіть ключ зараз — потім його не видно. Хто має ключ, бачить ваші продажі.
          </Note>
        </>
      ) : (
        <div className="settings-wrap">
          <Button size="lg" disabled={isBusy} onClick={() => write(create)}>
            Створити ключ
          </Button>
        </div>
      )}
      <ErrorNote error={error} />
    </section>
  )
}
