import { Check } from 'lucide-react'
import { useIsMobile } from '@/core/useIsMobile'
import { TextConflict } from '@/ui_kit/TextConflict'
import { type CustomerDetail, LONGEST_CUSTOMER_NOTES } from '../customer'
import { NOTES_PROBLEMS, type NotesState, useNotesDraft } from '../useNotesDraft'

const STATE_TEXTS: Partial<Record<NotesState, string>> = {
  ...NOTES_PROBLEMS,
  waiting: 'Зміни зберігаються автоматично…',
  saving: 'Зберігаю…',
  saved: 'Збережено',
  conflict: 'Не збережено',
}

export function CustomerNotes({ customer }: { customer: CustomerDetail }) {
  const { text, state, type, theirs, settle } = useNotesDraft(customer)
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
      {state === 'conflict' && (
        <TextConflict mine={text} theirs={theirs} maxLength={LONGEST_CUSTOMER_NOTES} onChoose={settle} />
      )}
      <p className="buyer-saving" role="status" data-state={state}>
        {state === 'saved' && <Check size={13} aria-hidden="true" />}
        {STATE_TEXTS[state]}
      </p>
    </>
  )
}
