export interface Question {
  /** One sentence that names what happens, to how much, and whom it reaches. */
  title: string
  /** What else there is to know before the answer. */
  text?: string
  /** What its button does: "Видати чек". */
  verb: string
  /** Something goes for good. */
  isDanger?: boolean
}

/** The dialog is a bundle of its own, which each start page may name here: most visits ask nothing. */
export const questions: { load?: () => Promise<{ showQuestion: (question: Question) => Promise<boolean> }> } = {}

let isAsking = false

/** Whether the user wants it. Without an answer nothing happens. */
export async function askFirst(question: Question): Promise<boolean> {
  // A second press while the dialog is on its way must not bring another one.
  if (isAsking) return false
  isAsking = true
  try {
    const dialog = await questions.load?.().catch(() => undefined)
    if (dialog) return await dialog.showQuestion(question)
    return confirm([question.title, question.text].filter(Boolean).join('\n\n'))
  } finally {
    isAsking = false
  }
}
