/*
 * Lays out the kit's buttons, chips, pills, toggles and ticks in their variants, so that they can
 * be compared side by side. Most of it is static markup whose buttons have no handler. Three
 * states make the rest respond: one behind the toggles, one behind the ticks and one for the
 * chosen chip. Controls that share a state are shown in pairs, one with the value and one with its
 * opposite, so a single click moves both and shows the two looks at once.
 */
import { Pencil, Plus, Printer, Send, Trash2, Truck } from 'lucide-react'
import { useState } from 'react'
import { AnimatedCheck } from '../AnimatedCheck'
import { Button } from '../Button'
import { ChoiceChip } from '../ChoiceChip'
import { ConnectedBadge } from '../ConnectedBadge'
import { CopyButton } from '../CopyButton'
import { CurrencyToggle } from '../CurrencyToggle'
import { COUNT_BADGE_STYLE } from '../countBadge'
import { DeleteButton } from '../DeleteButton'
import { IconButton } from '../IconButton'
import { KXCheck } from '../KXCheck'
import { LGToggle } from '../LGToggle'
import { OverflowMenuButton } from '../OverflowMenuButton'
import { ToggleSwitch } from '../ToggleSwitch'
import { Section, Show } from './Show'

export default function Buttons() {
  // Shared by the two live LGToggles and both ToggleSwitches. The second LGToggle shows `!isOn`,
  // so its answer has to be turned round as well: when it reports true, `isOn` becomes false.
  // Without that second negation, a click on it would set the value that it already shows the
  // opposite of. The ToggleSwitches get no handler here and just follow the state, and the
  // disabled toggle stays on whatever happens to it.
  const [isOn, setOn] = useState(true)
  // Shared by four ticks with two kinds of handler. KXCheck hands over the next value, which the
  // mirrored one negates before storing it. AnimatedCheck gets a plain `onClick`, so the handler
  // works out the new value from `isTicked` itself; that is why both of them have the same
  // handler, though they show opposite values.
  const [isTicked, setTicked] = useState(true)
  // Holds the chosen chip's own label, which is compared with each name in the list. The names
  // must therefore differ, and the starting value must be spelled exactly as in the list, or no
  // chip would be on at first.
  const [chip, setChip] = useState('Нові')
  // In the pill row the empty tone stands for the bare `glass-pill` class. Being falsy, it falls
  // back to a written label, while the other tones show their own name; it still works as a React
  // key, since no other tone is empty. The first menu's items mix a null and a divider with the
  // real entries, beside one with a badge and one marked as dangerous, while the compact menu has
  // a single entry.
  return (
    <Section title="Кнопки й перемикачі">
      <Show name="lg-btn">
        <Button icon={Plus} size="lg" kind="primary">
          Створити замовлення
        </Button>
        <Button icon={Printer} size="lg">
          Друкувати
        </Button>
        <Button size="lg" kind="selected">
          Обрано
        </Button>
        <Button size="lg" kind="ghost">
          Скасувати
        </Button>
        <Button size="lg" style={{ position: 'relative' }}>
          Рахунки <span style={COUNT_BADGE_STYLE}>12</span>
        </Button>
        <DeleteButton />
      </Show>
      <Show name="disabled">
        <Button size="lg" kind="primary" disabled>
          Зберегти
        </Button>
        <Button size="lg" disabled>
          Друкувати
        </Button>
        <Button disabled>Оновити</Button>
        <button type="button" className="kx-send" disabled aria-label="Надіслати">
          <Send size={16} />
        </button>
      </Show>
      <Show name="kx-btn, kx-send">
        <Button icon={Truck} kind="primary">
          Створити ТТН
        </Button>
        <Button>Оновити</Button>
        <Button kind="ghost">Деталі</Button>
        <button type="button" className="kx-send" aria-label="Надіслати">
          <Send size={16} />
        </button>
        <button type="button" className="kx-send busy" aria-label="Надсилається">
          <Send size={16} />
        </button>
      </Show>
      <Show name="IconButton">
        <IconButton icon={Pencil} title="Редагувати" />
        <IconButton icon={Trash2} isDanger title="Видалити" />
        <IconButton icon={Send} disabled title="Надіслати" />
      </Show>
      <Show name="kx-glass-scope">
        <div className="kx-glass-scope" style={{ display: 'flex', gap: 12 }}>
          <Button size="lg" className="kx-pos-pay">
            Оплатити 1 250 ₴
          </Button>
          <Button size="lg" kind="ghost">
            Скасувати
          </Button>
        </div>
      </Show>
      <Show name="ChoiceChip">
        {['Нові', 'Прийняті', 'Відправлені', 'Повернення'].map((name) => (
          <ChoiceChip key={name} isOn={name === chip} onClick={() => setChip(name)}>
            {name}
          </ChoiceChip>
        ))}
      </Show>
      <Show name="glass-pill">
        {['', 'success', 'warn', 'danger', 'info', 'neutral'].map((tone) => (
          <span key={tone} className={`glass-pill ${tone}`}>
            {tone || 'Чернетка'}
          </span>
        ))}
        <span className="ttn-chip">20 4500 1234 5678</span>
      </Show>
      <Show name="lg-pill">
        {['ok', 'warn', 'muted', 'neutral'].map((tone) => (
          <span key={tone} className={`lg-pill ${tone}`}>
            {tone}
          </span>
        ))}
        <ConnectedBadge />
      </Show>
      <Show name="LGToggle, ToggleSwitch">
        <label htmlFor="toggle">Синхронізація</label>
        <LGToggle id="toggle" on={isOn} onChange={setOn} />
        <LGToggle on={!isOn} onChange={(next) => setOn(!next)} ariaLabel="Навпаки" />
        <LGToggle on disabled onChange={() => {}} ariaLabel="Недоступно" />
        <ToggleSwitch on={isOn} />
        <ToggleSwitch on={!isOn} />
      </Show>
      <Show name="KXCheck, AnimatedCheck">
        <KXCheck checked={isTicked} onChange={setTicked} ariaLabel="Вибрати рядок" />
        <KXCheck checked={!isTicked} onChange={(next) => setTicked(!next)} ariaLabel="Навпаки" />
        <AnimatedCheck checked={isTicked} onClick={() => setTicked(!isTicked)} title="Готово" />
        <AnimatedCheck checked={!isTicked} onClick={() => setTicked(!isTicked)} title="Не готово" />
      </Show>
      <Show name="CopyButton, CurrencyToggle">
        <CopyButton text="https://kordyx.test/pay/318" />
        <CurrencyToggle />
        <CurrencyToggle size="md" />
      </Show>
      <Show name="OverflowMenuButton">
        <OverflowMenuButton
          items={[
            { label: 'Друкувати накладну', icon: Printer, onClick: () => {}, badge: 3 },
            null,
            { label: 'Створити ТТН', icon: Truck, onClick: () => {} },
            { divider: true },
            { label: 'Видалити замовлення', icon: Trash2, onClick: () => {}, danger: true },
          ]}
        />
        <OverflowMenuButton compact items={[{ label: 'Створити ТТН', onClick: () => {} }]} />
      </Show>
    </Section>
  )
}
