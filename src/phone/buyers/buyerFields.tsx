import { X } from 'lucide-react'
import { useRecordChoice } from '@/core/api/useRecordChoice'
import { NOTE_PROBLEMS, useSavedNote } from '@/core/api/useSavedNote'
import { useKept } from '@/core/useKept'
import { type CustomerDetail, LONGEST_CUSTOMER_NOTES, LONGEST_CUSTOMER_TAG, tagMeant } from '@/crm/customer'
import { customerNote, customerTags, saveCustomer } from '@/crm/customerData'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextConflict } from '@/ui_kit/TextConflict'
import { Chip } from '../controls'
import { haptic } from '../native'
import { TextArea, TextInput } from '../screen_kit/pieces'

const SAVING = '· зберігаю…'

export function BuyerTags({ buyer }: { buyer: CustomerDetail }) {
  const { value, choose, isSaving, error } = useRecordChoice(
    customerTags(buyer.id),
    { tags: buyer.tags ?? [] },
    ({ tags }) => saveCustomer(buyer.id, { tags }),
    { lists: ['tags'] },
  )
  const { tags } = value
  const [typed, setTyped] = useKept(`buyer-tag:${buyer.id}`, '')
  async function add() {
    const tag = tagMeant(typed)
    setTyped('')
    if (!tag || tags.includes(tag)) return
    haptic()
    if (!(await choose({ tags: [...tags, tag] }))) setTyped((now) => now || tag)
  }
  return (
    <div className="pw-field">
      <span>Теги {isSaving && SAVING}</span>
      <div className="pw-tags">
        {tags.map((tag) => (
          <Chip
            key={tag}
            isOn
            aria-label={`Прибрати тег ${tag}`}
            onPress={() => choose({ tags: tags.filter((one) => one !== tag) })}
          >
            {tag} <X size={13} />
          </Chip>
        ))}
        <TextInput
          placeholder="+ тег"
          data-kept
          maxLength={LONGEST_CUSTOMER_TAG}
          value={typed}
          onChange={setTyped}
          onBlur={add}
          onKeyDown={({ key }) => key === 'Enter' && add()}
        />
      </div>
      <ErrorNote error={error} />
    </div>
  )
}

/** They save themselves once typing pauses, and when the card closes. */
export function BuyerNotes({ buyer }: { buyer: CustomerDetail }) {
  const { text, state, type, theirs, settle } = useSavedNote(customerNote(buyer), buyer.notes ?? '')
  return (
    <div className="pw-field" data-kept>
      <span>Нотатки {state === 'saving' && SAVING}</span>
      <TextArea
        rows={3}
        maxLength={LONGEST_CUSTOMER_NOTES}
        placeholder="Приватні нотатки про клієнта"
        value={text}
        onChange={type}
      />
      {theirs !== undefined && (
        <TextConflict mine={text} theirs={theirs} maxLength={LONGEST_CUSTOMER_NOTES} onChoose={settle} />
      )}
      <ErrorNote>{(state === 'lost' || state === 'refused') && NOTE_PROBLEMS[state]}</ErrorNote>
    </div>
  )
}
