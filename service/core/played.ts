import { setTimeout as wait } from 'node:timers/promises'
import { SpecialAnswer, sendJson } from './answers'

/**
 * Outside parties are played here. For trying things out, a word in what they are asked (a key, a note, a message)
 * steers them: they refuse, take their time, or do the work while their answer gets lost.
 */
export const playsIn = (word: 'refused' | 'slow' | 'timeout', ...texts: unknown[]): boolean => hasWord(word, ...texts)

/** For a party that has words of its own. A request's body stands for the texts in it. */
export const hasWord = (word: string, ...texts: unknown[]): boolean =>
  texts
    .flatMap((text) => (typeof text === 'object' && text !== null ? Object.values(text) : text))
    .some((text) => typeof text === 'string' && text.toLowerCase().includes(word))

const LINKING = new Set('без в від для до за з зі із й і на над по під при про та у'.split(' '))
/** Words that say nothing without the next one: no name ends with them. */
export const isLinking = (word: string) => LINKING.has(word.toLowerCase())

export const SLOW_MS = 4_000

/** The answer as it comes from a party that was asked with these texts. The request's writes count in any case. */
export function playedAnswer<Answer>(answer: Answer, ...texts: unknown[]): Answer | SpecialAnswer {
  // A gateway has lost patience, and says so in its own way.
  if (playsIn('timeout', ...texts))
    return new SpecialAnswer((reply) =>
      reply.code(504).type('text/html').send('<html><h1>504 Gateway Time-out</h1></html>'),
    )
  if (!playsIn('slow', ...texts)) return answer
  return new SpecialAnswer(async (reply) => {
    await wait(SLOW_MS)
    return answer instanceof SpecialAnswer ? answer.send(reply) : sendJson(reply, answer)
  })
}
