import { askInBrowser, declareQuestions, type Question } from '@/core/askFirst'

let lastClick: MouseEvent | undefined
let isAsking = false

/** The dialog is a bundle of its own: most visits ask nothing. */
async function askInDialog(question: Question): Promise<boolean> {
  // A second press while it is on its way must not bring another one.
  if (isAsking) return false
  isAsking = true
  const asking = lastClick
  try {
    const dialog = await import('./QuestionDialog').catch(() => undefined)
    return await (dialog ? dialog.showQuestion(question, asking) : askInBrowser(question))
  } finally {
    isAsking = false
  }
}

/** Whatever asks first does so in a dialog from now on. */
export function showQuestions() {
  declareQuestions(askInDialog)
  window.addEventListener('click', (click) => (lastClick = click), true)
}
