import type { TypedForm } from './mergedForm'
import { useOwnEdits } from './ownEdits'
import { saveChoice } from './saveChoice'
import type { SharedRecord } from './sharedRecord'
import { useWrite } from './useWrite'

type Rules<T> = Pick<TypedForm<T>, 'lists'> & NonNullable<Parameters<typeof useWrite>[0]>

/**
 * For settings and tags that are saved as they are chosen, over what colleagues have chosen meanwhile; `stored` is the
 * record as the screen has it. It is never locked: the last choice shows all along, and is the last one sent. A single
 * value that has an address of its own needs no more than `useChoice`.
 *
 *     const { value, choose } = useRecordChoice(orderRecord(id), { tags }, saveTags, { lists: ['tags'] })
 *     choose({ tags: [...value.tags, 'vip'] })
 */
export function useRecordChoice<T extends object>(
  record: SharedRecord<NoInfer<T>>,
  stored: T,
  send: (whole: T) => Promise<unknown>,
  { lists, ...rules }: Rules<T> = {},
) {
  const { write, isBusy, error } = useWrite(rules)
  return {
    value: useOwnEdits(record.key, stored),
    isSaving: isBusy,
    error,
    /** False when it was refused. */
    choose: (part: Partial<T>) => write(() => saveChoice(record, stored, () => part, send, lists), { isChoice: true }),
  }
}
