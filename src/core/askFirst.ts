export interface Question {
  /** One sentence that names what happens, to how much, and whom it reaches. */
  title: string
  /** What else there is to know before the answer. */
  text?: string
  /** The address of a picture that it is about. */
  picture?: string
  /** What its button does: "Видати чек". */
  verb: string
  /** What leaves all as it is, where "Скасувати" could mean either: by default that. */
  refusal?: string
  /** Something goes for good. */
  isDanger?: boolean
}
type Ask = (question: Question) => Promise<boolean>

export const askInBrowser: Ask = async ({ title, text = '' }) => confirm(`${title}\n\n${text}`)

let ask = askInBrowser
/** For a face that has a dialog of its own. */
export function declareQuestions(own: Ask) {
  ask = own
}

/** Whether the user wants it. Without an answer nothing happens. */
export const askFirst: Ask = (question) => ask(question)

/** Thrown where somebody's no ends what he had begun: he is told of no failure. */
export class Declined extends Error {}
