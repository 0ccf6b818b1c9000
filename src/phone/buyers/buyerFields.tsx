import { X } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useLiveSave, useLiveValue } from '@/core/api/useLiveSave'
import { showToast } from '@/core/events'
import { TAB, useUnsaved } from '@/core/unsaved'
import { type CustomerDetail, LONGEST_CUSTOMER_TAG } from '@/crm/customer'
import { saveCustomer } from '@/crm/customerData'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { Chip } from '../controls'
import { haptic } from '../native'
import { TextArea, TextInput } from '../screen_kit/pieces'

const SAVING = '· зберігаю…'
const NOTES_WAIT_MS = 700

export function BuyerTags({ buyer }: { buyer: CustomerDetail }) {
  const {
    value: tags,
    choose,
    isRunning,
    error,
  } = useLiveValue(buyer.tags, (next) => saveCustomer(buyer.id, { tags: next }))
  const [typed, setTyped] = useState('')
  function add() {
    const tag = typed.trim()
    setTyped('')
    if (!tag || tags.includes(tag)) return
    haptic()
    choose([...tags, tag])
  }
  return (
    <div className="pw-field">
      <span>Теги {isRunning && SAVING}</span>
      <div className="pw-tags">
        {tags.map((tag) => (
          <Chip
            key={tag}
            isOn
            aria-label={`Прибрати тег ${tag}`}
            onPress={() => choose(tags.filter((one) => one !== tag))}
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
  const [notes, setNotes] = useState(buyer.notes ?? '')
  const { run, isRunning, error } = useLiveSave()
  /** What the server has, or is about to have; null after a failure. */
  const sent = useRef<string | null>(notes)
  useUnsaved(() => notes !== sent.current, TAB)

  function save() {
    if (notes === sent.current) return
    sent.current = notes
    void run(
      () => saveCustomer(buyer.id, { notes }),
      () => {
        sent.current = null
      },
    )
  }
  const saveLater = useEffectEvent(save)
  const saveOnClosing = useEffectEvent(() => {
    if (notes === sent.current) return
    saveCustomer(buyer.id, { notes }).catch(() =>
      showToast({ ok: false, title: 'Нотатку не збережено', text: notes, ms: 30_000 }),
    )
  })
  useEffect(() => {
    if (notes === sent.current) return
    const timer = setTimeout(() => saveLater(), NOTES_WAIT_MS)
    return () => clearTimeout(timer)
  }, [notes])
  useEffect(() => () => saveOnClosing(), [])

  return (
    <div className="pw-field">
      <span>Нотатки {isRunning && SAVING}</span>
      <TextArea rows={3} placeholder="Приватні нотатки про клієнта" data-kept value={notes} onChange={setNotes} />
      {error && (
        <ReadProblem tone="negative" onRetry={save}>
          Не збережено: {error}
        </ReadProblem>
      )}
    </div>
  )
}
