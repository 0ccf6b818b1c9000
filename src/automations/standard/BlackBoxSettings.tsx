/*
 * Shows the list item that switches the BlackBox buyer check on or off and takes its API key. The
 * toggle and the key button both go through save, which writes the setting and then reports the
 * result under the field. The stored key is shown only by its mask, while a newly typed one stays
 * in the field until it has been saved.
 */
import { ShieldAlert } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { neverCarried } from '@/core/kept'
import { BLACKBOX, shownAddress } from '@/core/outside'
import { canDo } from '@/core/rights'
import { safeHref } from '@/core/safeLink'
import { useKept } from '@/core/useKept'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { LGToggle } from '@/ui_kit/LGToggle'
import { Note } from '@/ui_kit/Note'
import { saveBlackBox, useBlackBox } from '../automationData'
import { ItemIconBox } from '../parts/pieces'

const TITLE = 'Перевіряти покупця в BlackBox'
/**
 * Counted after trimming: five characters with spaces around them leave the button disabled, six
 * enable it.
 */
const SHORTEST_KEY = 6

export function BlackBoxSettings() {
  const { data, error: readError } = useBlackBox()
  const { write, isBusy, error } = useWrite({ otherwise: 'Не вдалося зберегти' })
  const [typed, setTyped, dropTyped] = useKept(neverCarried('blackbox-key'), '')
  const [news, setNews] = useState('')
  // Until the data arrives this is false and has_key is undefined, which together keep the toggle
  // disabled: it can't be switched on before a key is known to be stored.
  const isOn = data?.on ?? false

  // The toggle passes no key and changes only the switch; the button passes the trimmed key and
  // always switches the check on with it.
  async function save(on: boolean, key?: string) {
    // Clears the last success first, so it can't stand beside the error of a new attempt.
    setNews('')
    const send = async () => {
      await saveBlackBox({ on, key })
      // Reached only when the save has not thrown, so a rejected key stays in the field to be
      // corrected. It is given the raw text of the field, not the trimmed key that was sent.
      if (key) dropTyped(typed)
    }
    if (await write(send)) setNews(key ? 'Ключ перевірено й збережено' : 'Збережено')
  }
  return (
    <li className="auto-item" aria-label={TITLE}>
      <ItemIconBox icon={ShieldAlert} isOn={isOn} />
      <div className="auto-title">
        <b>{TITLE}</b>
      </div>
      <div className="auto-controls">
        <LGToggle
          on={isOn}
          ariaLabel={TITLE}
          disabled={isBusy || !canDo('settings') || (!isOn && !data?.has_key)}
          onChange={(on) => save(on)}
        />
      </div>
      <p className="auto-desc">
        BlackBox — спільна база магазинів про покупців, які не забрали посилку з накладеним платежем. Kordyx сам
        перевіряє номер кожного нового замовлення; якщо номер у базі — у замовленні червона позначка «BlackBox», краще
        взяти передоплату. Ключ — у кабінеті{' '}
        <a href={BLACKBOX.cabinet} target="_blank" rel="noopener noreferrer">
          {shownAddress(BLACKBOX.cabinet)}
        </a>{' '}
        → API. Внести покупця, що не забрав посилку, — на{' '}
        <a href={safeHref(data?.add_url) ?? BLACKBOX.report} target="_blank" rel="noopener noreferrer">
          сайті BlackBox
        </a>
        .
      </p>
      <div className="auto-under auto-stack">
        <AccountFieldset>
          <div className="auto-line">
            <input
              className="kx-input auto-key"
              aria-label="API-ключ BlackBox"
              autoComplete="off"
              placeholder={
                data?.has_key ? `Ключ збережено (${data.key_mask}) — вставте новий, щоб замінити` : 'API-ключ BlackBox'
              }
              value={typed}
              onChange={({ target }) => setTyped(target.value)}
            />
            <Button
              isBusy={isBusy}
              busyLabel="Перевіряю…"
              disabled={typed.trim().length < SHORTEST_KEY}
              onClick={() => save(true, typed.trim())}
            >
              Зберегти й увімкнути
            </Button>
          </div>
        </AccountFieldset>
        {news && <Note tone="positive">{news}</Note>}
        <ErrorNote isStill error={error ?? (!data && readError)} />
      </div>
    </li>
  )
}
