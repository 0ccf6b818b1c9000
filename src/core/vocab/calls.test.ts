/*
 * Pins down the Ukrainian title of a call and the text of its length. The second row of titles
 * shows that zero billed seconds leave an outgoing call unanswered.
 */
import { expect, test } from 'vitest'
import { callTitle, formatCallDuration } from './calls'

test.each([
  [{ direction: 'out', disposition: 'ANSWER' }, 'Вихідний'],
  [{ direction: 'out', disposition: 'NOANSWER', billsec: 0 }, 'Вихідний · без відповіді'],
  [{ direction: 'in', billsec: 12, provider: 'stream' }, 'Вхідний · Stream'],
  [{ disposition: 'BUSY', provider: 'echat' }, 'Пропущений · Viber'],
])('%o is "%s"', (call, title) => expect(callTitle(call)).toBe(title))

// Minutes are never folded into hours: 3725 seconds read as 62 minutes and 5 seconds.
test.each([
  [null, '0 с'],
  [59, '59 с'],
  [60, '1 хв 0 с'],
  [3725, '62 хв 5 с'],
])('%s seconds are "%s"', (seconds, text) => expect(formatCallDuration(seconds)).toBe(text))
