/*
 * Shows the settings of a connected Binotel account and saves each one on its own, without a
 * common save button. The two switches go through useChoices, while the extension of each team
 * member goes through useRecordChoice; both end in changeBinotel with only the setting concerned.
 * Settings and employees are separate reads, so the switches can be used while the employee list
 * is still loading or has failed.
 */
import { useState } from 'react'
import { useChoices } from '@/core/api/useChoices'
import { useRecordChoice } from '@/core/api/useRecordChoice'
import { storedUser } from '@/core/session'
import { parseServerDate } from '@/core/time'
import { CopyField } from '@/ui_kit/CopyField'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { SelectField, TextField } from '@/ui_kit/Field'
import { Loaded } from '@/ui_kit/Loaded'
import type { BinotelEmployeeList, BinotelSettings } from '../connections'
import { COPIED_MS, numberOptions, SwitchRow } from './cardParts'
import { binotelNumbers, changeBinotel, useBinotelEmployees, useBinotelSettings } from './connectionsData'

/** What a connected Binotel does; each change is saved as it is made. */
export function BinotelOptions({ shopId }: { shopId: number }) {
  const read = useBinotelSettings(shopId)
  // For a sub-user the hook gets null in place of the shop id. The extensions are drawn only when
  // the answer has a team, so without one that block is left out.
  const { data: employees, error: unread } = useBinotelEmployees(storedUser()?.is_sub ? null : shopId)
  const { shown, choose, error } = useChoices()
  function choice(name: 'missed_alerts' | 'auto_ai', isOn: boolean) {
    // Name and shop together keep the choices apart: for shop 7 the keys are
    // binotel-missed_alerts:7 and binotel-auto_ai:7.
    const key = `binotel-${name}:${shopId}`
    // The computed property sends just the switch that was pressed, for example { auto_ai: true },
    // so the other setting is not overwritten with a value that may be stale.
    const onChange = (next: boolean) => choose(key, next, (value) => changeBinotel(shopId, { [name]: value }))
    return { on: shown(key, isOn), onChange }
  }
  return (
    <Loaded read={read}>
      {(settings) => (
        <>
          {settings.webhook_url && (
            <CopyField
              copiedMs={COPIED_MS}
              label="Адреса для підтримки Binotel (вебхук дзвінків — щоб бачити, хто телефонує, одразу):"
              value={settings.webhook_url}
            />
          )}
          {settings.synced_at && (
            <p className="shop-hint">Журнал оновлено: {parseServerDate(settings.synced_at)?.toLocaleString('uk-UA')}</p>
          )}
          <SwitchRow
            title="Пропущені → задача й сповіщення"
            {...choice('missed_alerts', settings.missed_alerts !== false)}
          >
            Задача «Передзвонити», пуш і Telegram; закриється сама, коли передзвоните
          </SwitchRow>
          <SwitchRow title="ШІ-розбір усіх розмов автоматично" {...choice('auto_ai', settings.auto_ai)}>
            Розмови до 15 с і довші за 15 хв не розбираємо
          </SwitchRow>
          {employees?.team && <Extensions shopId={shopId} employees={employees} stored={settings.user_ext} />}
          <ErrorNote error={!employees && unread} isStill />
          <ErrorNote error={error} />
        </>
      )}
    </Loaded>
  )
}

interface ExtensionsProps {
  shopId: number
  employees: BinotelEmployeeList
  stored: BinotelSettings['user_ext']
}
function Extensions({ shopId, employees: { team, items, error }, stored }: ExtensionsProps) {
  // All rows share one record of member id to number, and each row passes only its own entry to
  // choose.
  const numbers = useRecordChoice(binotelNumbers(shopId), stored, (user_ext) => changeBinotel(shopId, { user_ext }))
  const listed = items.map(
    ({ internal_number: number, name }) => [number, name ? `${number} · ${name}` : number] as const,
  )
  return (
    <>
      <h5>Менеджери й внутрішні номери</h5>
      <p className="shop-hint">
        Для кнопки «Подзвонити»: Binotel спершу дзвонить на внутрішній номер менеджера, потім покупцю. Імена видно в
        історії й аналітиці дзвінків
      </p>
      {team.map(({ id, name, is_owner }) => {
        // A member without a stored number gets an empty string, which keeps the field controlled.
        const row = {
          label: is_owner ? `${name} · ви` : name,
          value: numbers.value[id] ?? '',
          // Choosing nothing hands over null, not an empty string: member 12 without a number
          // gives { 12: null }.
          onChange: (number: string) => numbers.choose({ [id]: number || null }),
        }
        // With no numbers from Binotel to pick from, the number is typed by hand. The key holds
        // the value because TypedExtension reads it only when it mounts: going from 12:904 to
        // 12:905 mounts a new field with the new number.
        if (items.length === 0) return <TypedExtension key={`${id}:${row.value}`} {...row} />
        return <SelectField key={id} {...row} savesAtOnce options={numberOptions('Не призначено', listed, row.value)} />
      })}
      {error && <p className="shop-warning">Список номерів з Binotel: {error}</p>}
      <ErrorNote error={numbers.error} />
    </>
  )
}

function TypedExtension({
  label,
  value,
  onChange,
}: {
  label: string
  value: string
  onChange: (number: string) => void
}) {
  const [typed, setTyped] = useState(value)
  function handleBlur() {
    // Only digits are kept, so "90-4" is shown and saved as "904".
    const digits = typed.replace(/\D/g, '')
    setTyped(digits)
    // Leaving the field without a real change saves nothing. An emptied field passes an empty
    // string, which the parent turns into null.
    if (digits !== value) onChange(digits)
  }
  return (
    <TextField
      label={label}
      isMono
      inputMode="numeric"
      placeholder="напр. 904"
      data-kept
      value={typed}
      onChange={setTyped}
      onBlur={handleBlur}
    />
  )
}
