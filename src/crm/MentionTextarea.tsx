import { type ComponentProps, useRef, useState } from 'react'
import { Field } from '@/ui_kit/Field'
import { Pill } from '@/ui_kit/Pill'
import { Popover } from '@/ui_kit/Popover'
import { useMarked } from '@/ui_kit/useMarked'
import { completeMention, suggestedPeople } from './mentions'
import { useTeamMentions } from './taskData'
import './crm.css'

interface Props extends Omit<ComponentProps<'textarea'>, 'value' | 'onChange'> {
  value: string
  onChange: (text: string) => void
}

/** Suggests the account's people after an at sign. A mention is plain text. */
export function MentionTextarea({ value, onChange, rows = 3, className = 'lg-input', ...attributes }: Props) {
  const team = useTeamMentions()
  const area = useRef<HTMLTextAreaElement>(null)
  /** Where the last change was made; none once the list is dismissed. */
  const [caret, setCaret] = useState<number | null>(null)
  const people = caret === null ? [] : suggestedPeople(team, value, caret)
  const marked = useMarked(people, ({ label }) => choose(label))

  function choose(label: string) {
    const completed = completeMention(value, caret ?? value.length, label)
    onChange(completed.text)
    setCaret(null)
    requestAnimationFrame(() => {
      area.current?.focus()
      area.current?.setSelectionRange(completed.caret, completed.caret)
    })
  }

  return (
    <>
      <textarea
        {...attributes}
        ref={area}
        rows={rows}
        className={className}
        {...marked.field}
        onKeyDown={marked.handleKey}
        value={value}
        onChange={({ target }) => {
          onChange(target.value)
          setCaret(target.selectionStart)
        }}
      />
      {people.length > 0 && (
        <Popover
          anchor={area}
          id={marked.listId}
          role="listbox"
          label="Команда"
          className="kx-menu crm-mentions"
          takesFocus={false}
          onClose={() => setCaret(null)}
        >
          <p className="crm-caption">Команда</p>
          {people.map(({ id, label, is_owner }, index) => (
            <button
              key={id}
              type="button"
              role="option"
              tabIndex={-1}
              {...marked.optionOf(index)}
              className="kx-menu-item"
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => choose(label)}
            >
              <span>{label}</span>
              {is_owner && <Pill>власник</Pill>}
            </button>
          ))}
        </Popover>
      )}
    </>
  )
}

/** The description of a task or a deal. */
export const DescriptionField = (props: Props) => (
  <Field
    label={
      <span>
        Опис · <span className="crm-label-hint">@ — тегнути працівника</span>
      </span>
    }
  >
    {(control) => <MentionTextarea {...props} {...control} />}
  </Field>
)
