/** `text` on a line of its own under what is there. */
export const appended = (draft: string, text: string) => (draft.trim() ? `${draft.trimEnd()}\n${text}` : text)

/** What a field held before a template or the AI wrote into it, by what it held then. */
const before = new Map<string, string>()

/** The draft with a template or suggestion: it takes the place of the last one that nobody has changed, never of typed text. */
export function withInserted(draft: string, text: string): string {
  if (!text) return draft
  const own = before.get(draft) ?? draft
  const filled = appended(own, text)
  before.set(filled, own)
  return filled
}

/** What stays in the field once `sent` has gone, all but its end `unsent`: whatever was typed meanwhile. */
export function leftAfterSending(draft: string, sent: string, unsent = ''): string {
  if (draft.trim() === sent) return unsent
  if (draft.includes(sent)) return draft.replace(sent, () => unsent).trimStart()
  return unsent ? appended(unsent, draft).trimEnd() : draft
}
