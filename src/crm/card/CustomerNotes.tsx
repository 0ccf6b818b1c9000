import { Check } from 'lucide-react'
import { useIsMobile } from '@/core/useIsMobile'
import type { CustomerDetail } from '../customer'
import { type NotesState, useNotesDraft } from './useNotesDraft'

const STATE_TEXTS: Record<NotesState, string> = {
  still: '',
  waiting: 'Зміни зберігаються автоматично…',
  saving: 'Зберігаю…',
  saved: 'Збережено',
  failed: 'Не збережено. Пробуємо ще раз…',
}

export function CustomerNotes({ customer }: { customer: CustomerDetail }) {
  const { text, state, type } = useNotesDraft(customer)
  return (
    <>
      <textarea
        className="lg-input"
        aria-label="Замітки"
        data-kept
        rows={useIsMobile() ? 8 : 10}
        maxLength={20_000}
        placeholder="Наприклад: «Просив підбирати габаритні позиції до 5 кг», «не телефонувати після 19:00», «VIP — давати знижку 5%»…"
        value={text}
        onChange={({ target }) => type(target.value)}
      />
      <p className="buyer-saving" role="status" data-state={state}>
        {state === 'saved' && <Check size={13} aria-hidden="true" />}
        {STATE_TEXTS[state]}
      </p>
    </>
  )
}
