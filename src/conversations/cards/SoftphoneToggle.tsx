/*
 * Switches the browser softphone on or off from the state that useSoftphone shares. The work is
 * done by the enable and disable functions found in that state, and the parent is told afterwards
 * through onSwitched.
 */
import { useWrite } from '@/core/api/useWrite'
import { updateSoftphone, useSoftphone } from '../softphoneState'
import { SwitchRow } from './cardParts'

/**
 * A status without an entry here, such as error or unavailable, shows the error text from the
 * softphone state instead.
 */
const STATUS_TEXTS: Record<string, string> = {
  ready: 'Трубка в браузері на звʼязку',
  connecting: 'Підключаю трубку…',
  mic: 'Чекаю дозвіл на мікрофон — підтвердіть запит браузера біля адреси сайту',
}

export function SoftphoneToggle({ onSwitched }: { onSwitched: () => void }) {
  const { on, status, error, enable, disable } = useSoftphone()
  const { write, isBusy } = useWrite()
  // Wanted in this browser, but it went with an earlier connection, or belongs to somebody else: a press makes a new one.
  const hasHandset = status !== 'off' && status !== 'unavailable'

  async function handleChange(isWanted: boolean) {
    // Either function may still be absent from the shared state. Then nothing is switched: the
    // error is put into that state, and onSwitched is not called.
    if (!enable || !disable) return updateSoftphone({ status: 'error', error: 'Оновіть сторінку й спробуйте ще раз' })
    await write(isWanted ? enable : disable)
    onSwitched()
  }
  return (
    <SwitchRow title="Дзвонити з браузера" on={(on && hasHandset) || isBusy} onChange={handleChange}>
      Вхідні дзвонять просто в Kordyx, «Подзвонити» зʼєднує через браузер — без Zoiper. Створимо для вас окрему
      SIP-трубку «Kordyx — браузер» в E-chat. Потрібен мікрофон; вкладка Kordyx має бути відкрита.
      <output className="contact-status" data-status={status}>
        {STATUS_TEXTS[status] ?? error}
      </output>
    </SwitchRow>
  )
}
