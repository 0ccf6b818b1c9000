/** Tests run the service with KORDYX_TEST=1: then its clock can be moved and its data taken back. */
export const isTestMode = process.env.KORDYX_TEST === '1'

let ahead = 0

/** The one clock of the service. The progress of a job follows from its start time; nothing here sets a timer. */
export const clock = {
  ms: () => Date.now() + ahead,
  now: () => new Date(clock.ms()),
  /** How far it is put ahead of the computer's clock, in ms. */
  ahead: () => ahead,
  setAhead(ms: number) {
    ahead = ms
  },
}
