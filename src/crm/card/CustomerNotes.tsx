import { Check } from 'lucide-react'
import { NOTE_PROBLEMS, useSavedNote } from '@/core/api/useSavedNote'
import { useIsMobile } from '@/core/useIsMobile'
import { TextConflict } from '@/ui_kit/TextConflict'
import { type CustomerDetail, LONGEST_CUSTOMER_NOTES } from '../customer'
import { customerNote } from '../customerData'

const STATE_TEXTS = {
  ...NOTE_PROBLEMS,
  waiting: 'Зміни зберігаються автоматично…',
  saving: 'Зберігаю…',
  saved: 'Збережено',
}

export function CustomerNotes({ customer }: { customer: CustomerDetail }) {
  const { text, state, type, theirs, settle } = useSavedNote(customerNote(customer), customer.notes ?? '')
  return (
    <>
      <textarea
        className="lg-input"
        aria-label="Замітки"
        data-kept
        rows={useIsMobile() ? 8 : 10}
        maxLength={LONGEST_CUSTOMER_NOTES}
        placeholder="Наприклад: «Просив підбирати габаритні позиції до 5 кг», «не телефонувати після 19:00», «VIP — давати знижку 5%»…"
        value={text}
        onChange={({ target }) => type(target.value)}
      />
      {theirs !== undefined && (
        <TextConflict mine={text} theirs={theirs} maxLength={LONGEST_CUSTOMER_NOTES} onChoose={settle} />
      )}
      <p className="buyer-saving" role="status" data-state={state}>
        {state === 'saved' && <Check size={13} aria-hidden="true" />}
        {theirs === undefined ? state && STATE_TEXTS[state] : 'Не збережено'}
      </p>
    </>
  )
}
