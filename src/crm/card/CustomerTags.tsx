import { Check, X } from 'lucide-react'
import { useState } from 'react'
import { useRecordChoice } from '@/core/api/useRecordChoice'
import { toggled } from '@/core/collections'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { CUSTOMER_TAGS, type CustomerDetail, LONGEST_CUSTOMER_TAG, ownTagsOf, tagMeant } from '../customer'
import { customerTags, saveCustomer } from '../customerData'
import { tint } from '../tint'

export function useCustomerTags({ id, tags }: CustomerDetail) {
  const { value, isSaving, choose } = useRecordChoice(
    customerTags(id),
    { tags: tags ?? [] },
    ({ tags }) => saveCustomer(id, { tags }),
    { lists: ['tags'], notice: 'Теги не збережено' },
  )
  return { tags: value.tags, isSaving, choose: (tags: string[]) => choose({ tags }) }
}

export function CustomerTags({ tagging: { tags, isSaving, choose } }: { tagging: ReturnType<typeof useCustomerTags> }) {
  const [text, setText] = useState('')
  const typed = tagMeant(text)
  const isTooLong = typed.length > LONGEST_CUSTOMER_TAG
  const own = ownTagsOf(tags)
  const toggle = (tag: string) => choose(toggled(tags, tag))

  async function add() {
    if (!typed || isTooLong) return
    setText('')
    if (!tags.includes(typed) && !(await toggle(typed))) setText((now) => now || typed)
  }

  return (
    <>
      <h3 className="crm-caption">Швидкі мітки</h3>
      <div className="crm-row buyer-presets">
        {CUSTOMER_TAGS.map(({ key, label, color }) => (
          <button
            key={key}
            type="button"
            className="kx-chip crm-tinted"
            style={tint(color)}
            aria-pressed={tags.includes(key)}
            onClick={() => toggle(key)}
          >
            {tags.includes(key) && <Check size={12} aria-hidden="true" />}
            {label}
          </button>
        ))}
      </div>
      <h3 className="crm-caption">Свої теги</h3>
      <div className="crm-row">
        {own.map((tag) => (
          <span key={tag} className="kx-chip buyer-tag">
            {tag}
            <IconButton icon={X} title={`Видалити тег ${tag}`} size={12} onClick={() => toggle(tag)} />
          </span>
        ))}
        {own.length === 0 && (
          <span className="kx-hint">Власні теги для довільної категоризації — наприклад «опт», «знає менеджера».</span>
        )}
      </div>
      <div className="crm-add">
        <input
          className="lg-input"
          aria-label="Новий тег"
          aria-invalid={isTooLong}
          placeholder="новий тег + Enter"
          value={text}
          onChange={({ target }) => setText(target.value)}
          onKeyDown={(event) => event.key === 'Enter' && !event.nativeEvent.isComposing && add()}
        />
        <Button size="lg" disabled={!typed || isSaving} onClick={add}>
          Додати
        </Button>
      </div>
      <p className="buyer-saving" role="status" data-state={isTooLong ? 'failed' : undefined}>
        {isTooLong ? `Тег може мати до ${LONGEST_CUSTOMER_TAG} символів` : isSaving && 'Зберігаю…'}
      </p>
    </>
  )
}
