import { useChoices } from '@/core/api/useChoices'
import type { TaskRecord } from './task'

type Tickable = Pick<TaskRecord, 'id' | 'completed_at'>

/** Tasks can be ticked off and back again as quickly as one likes: the last tick is what shows and what is stored. */
export function useTicks(save: (id: number, isDone: boolean) => Promise<unknown>, rules?: { notice: string }) {
  const { shown, choose, error } = useChoices(rules)
  return {
    error,
    /** The task as it was ticked last. */
    ticked<T extends Tickable>(task: T): T {
      const isDone = shown(`task:${task.id}`, Boolean(task.completed_at))
      if (isDone === Boolean(task.completed_at)) return task
      return { ...task, completed_at: isDone ? new Date().toISOString() : null }
    },
    toggle: ({ id, completed_at }: Tickable) =>
      choose(`task:${id}`, !completed_at, (isDone: boolean) => save(id, isDone)),
  }
}
