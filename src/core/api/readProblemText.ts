import { errorText, isUnclear, UNCLEAR_ANSWER_TEXT } from './failures'

/** Why something could not be read: a server that fails without a word leaves only its number, which helps nobody. */
export const readProblemText = (problem: unknown) =>
  isUnclear(problem)
    ? UNCLEAR_ANSWER_TEXT
    : errorText(problem, (status) =>
        status >= 500 ? 'Сервер тимчасово не відповідає. Спробуйте за хвилину.' : `HTTP ${status}`,
      )
