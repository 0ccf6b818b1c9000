/** `text` on a line of its own under what is there. */
export const appended = (draft: string, text: string) => (draft.trim() ? `${draft.trimEnd()}\n${text}` : text)

/** What stays in the field once `sent` has gone, all but its end `unsent`: whatever was typed meanwhile. */
export function leftAfterSending(draft: string, sent: string, unsent = ''): string {
  if (draft.trim() === sent) return unsent
  if (draft.includes(sent)) return draft.replace(sent, () => unsent).trimStart()
  return unsent ? appended(unsent, draft).trimEnd() : draft
}
