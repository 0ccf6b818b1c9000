import { askInBrowser, declareQuestions, type Question } from '@/core/askFirst'

let lastClick: MouseEvent | undefined
const asked = new Set<string>()
let answered: Promise<unknown> = Promise.resolve()

/** The dialog is a bundle of its own: most visits ask nothing. */
async function showInDialog(question: Question): Promise<boolean> {
  const asking = lastClick
  const dialog = await import('./QuestionDialog').catch(() => undefined)
  return dialog ? dialog.showQuestion(question, asking) : askInBrowser(question)
}
/** One after another: what a long run asks at its end may come while something else is being asked. */
async function askInDialog(question: Question): Promise<boolean> {
  const { title } = question
  // A second press while it is on its way must not bring it twice.
  if (asked.has(title)) return false
  asked.add(title)
  const answer = answered.then(() => showInDialog(question))
  answered = answer.catch(() => {}).finally(() => asked.delete(title))
  return answer
}

/** Whatever asks first does so in a dialog from now on. */
export function showQuestions() {
  declareQuestions(askInDialog)
  window.addEventListener('click', (click) => (lastClick = click), true)
}
