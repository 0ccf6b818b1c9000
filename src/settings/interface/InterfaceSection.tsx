/*
 * Lets the user choose the sales channels on show, the theme and the currency. The theme comes
 * from the shell through props, while channels and currency come from shared hooks; each choice is
 * applied at once, with no form to submit.
 */
import { Moon, Sun } from 'lucide-react'
import { setChannels, useChannels } from '@/core/chosenChannels'
import { toggled } from '@/core/collections'
import { useCurrency } from '@/core/currency'
import type { SettingsSectionProps } from '@/core/shell'
import { playClickTick } from '@/core/sound'
import { CHANNEL_KEYS, CHANNELS, type ChannelKey } from '@/core/vocab/channels'
import { SettingsRow } from '../SettingsRow'
import { SettingsSegmented } from './SettingsSegmented'
import { UiPrefsSection } from './UiPrefsSection'

/**
 * The third element is an icon, which the currencies below do without.
 */
const THEMES = [
  ['light', 'Світла', Sun],
  ['dark', 'Темна', Moon],
] as const
const CURRENCIES = [
  ['UAH', '₴ Гривня'],
  ['USD', '$ Долар'],
] as const

export default function InterfaceSection({ theme, onSetTheme }: SettingsSectionProps) {
  const channels = useChannels()
  const { currency, setCurrency } = useCurrency()

  // Works out the new selection first and stores it only if it is allowed, so a refused click
  // changes nothing and makes no sound.
  function toggleChannel(key: ChannelKey) {
    const chosen = toggled(channels, key)
    // The last channel can't be switched off: with one chosen, clicking it would leave none.
    if (chosen.length === 0) return
    // Filtering the full list puts the choice in its fixed order, whatever order the buttons were
    // clicked in.
    setChannels(CHANNEL_KEYS.filter((one) => chosen.includes(one)))
    playClickTick()
  }

  return (
    <div className="settings-stack">
      <div>
        <SettingsRow
          label="Канали продажу"
          sub="Які кнопки показувати в перемикачі вгорі. «Мій магазин» — ручні товари для Instagram / Telegram / свого сайту."
        >
          <div className="settings-wrap interface-channels">
            {CHANNEL_KEYS.map((key) => (
              <button
                key={key}
                type="button"
                className="interface-choice"
                aria-pressed={channels.includes(key)}
                onClick={() => toggleChannel(key)}
              >
                {CHANNELS[key].label}
              </button>
            ))}
          </div>
        </SettingsRow>
        <SettingsRow label="Тема" sub="Світла або темна оболонка інтерфейсу">
          <SettingsSegmented label="Тема" value={theme} options={THEMES} onChange={onSetTheme} />
        </SettingsRow>
        <SettingsRow label="Валюта" sub="У якій валюті показувати суми (курс НБУ)">
          <SettingsSegmented label="Валюта" value={currency} options={CURRENCIES} onChange={setCurrency} />
        </SettingsRow>
        <UiPrefsSection />
      </div>
    </div>
  )
}
