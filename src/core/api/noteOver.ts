/** Somebody else has written over the note that the user's own text began from. */
export class OtherNote extends Error {
  readonly theirs: string
  constructor(theirs: string) {
    super('Цей текст щойно змінив хтось інший.')
    this.theirs = theirs
  }
}

/** By record: what was sent and not answered. It may be stored all the same, and is nobody else's then. */
const unanswered = new Map<string, string>()

interface Note<T> {
  /** Names it: "order:7". */
  record: string
  text: string
  /** The note that the text was typed over. */
  begunFrom: string
  /** The note as it is now. */
  read: () => Promise<string | null | undefined>
  save: () => Promise<T>
}
/** For a note that is saved by itself: only over the one that its writer has seen. */
export async function saveNoteOver<T>({ record, text, begunFrom, read, save }: Note<T>): Promise<T> {
  const theirs = (await read()) ?? ''
  const isOwn = [begunFrom, text, unanswered.get(record)].some((own) => own?.trim() === theirs.trim())
  if (!isOwn) throw new OtherNote(theirs)
  unanswered.set(record, text)
  const answer = await save()
  unanswered.delete(record)
  return answer
}
