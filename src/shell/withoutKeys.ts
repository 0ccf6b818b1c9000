const KEY = /(token=|\/(?:drop|pay)\/)[^&#\s"\\]*/g

/** For what is reported of a failure: some addresses are all that one needs to act as their owner. */
export const withoutKeys = (text: string) => text.replace(KEY, '$1***')
