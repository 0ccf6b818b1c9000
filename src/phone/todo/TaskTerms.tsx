/*
 * Draws the day and priority fields of a task without holding their values.
 */
import type { TaskPriority } from '@/crm/task'
import { MobileDateField } from '../controls'
import { Choice } from '../screen_kit/pieces'
import { MOBILE_TASK_PRIORITIES } from '../vocab'

interface Terms {
  day: string
  priority: TaskPriority
}

/**
 * Each field reports only its own key, so the owner has to merge the change into the rest.
 */
export const TaskTerms = ({ day, priority, onChange }: Terms & { onChange: (changed: Partial<Terms>) => void }) => (
  <>
    <MobileDateField label="Термін" isClearable value={day} onChange={(next) => onChange({ day: next })} />
    <Choice
      label="Пріоритет"
      options={MOBILE_TASK_PRIORITIES}
      value={priority}
      onChange={(next) => onChange({ priority: next })}
    />
  </>
)
