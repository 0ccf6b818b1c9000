import { completeFailures } from './api/failures'
import { notMine } from './notMine'

/** Failures whose words lead to settings also tell whoever finds them closed whose work that is. */
export const tellWhoseSettings = () =>
  completeFailures((text) => {
    const whose = text.includes('Налаштування → ') && notMine('settings')
    // A failure may be worded twice on its way to the screen.
    return whose && !text.endsWith(whose) ? `${text.replace(/\.$/, '')}. ${whose}` : text
  })
