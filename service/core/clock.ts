/** Tests run the service with KORDYX_TEST=1: then its clock can be moved and its data taken back. */
export const isTestMode = process.env.KORDYX_TEST === '1'

/** Each test begins at this moment, so no result hangs on the day or the hour of the run. */
export const TEST_START = Date.parse('2026-12-15T09:30:00Z')
const atStart = () => (isTestMode ? TEST_START - Date.now() : 0)

let ahead = atStart()

/** The one clock of the service. The progress of a job follows from its start time; nothing here sets a timer. */
export const clock = {
  ms: () => Date.now() + ahead,
  now: () => new Date(clock.ms()),
  /** How far it is put ahead of the computer's clock, in ms. */
  ahead: () => ahead,
  setAhead(ms: number) {
    ahead = ms
  },
  restart() {
    ahead = atStart()
  },
}
