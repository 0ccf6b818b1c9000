/** A short dry click. Its code comes with the first press: no screen waits for it. */
export const playClickTick = () =>
  void import('./clickTick').then(
    (sound) => sound.playClickTick(),
    () => {},
  )

/** Answer to a tap on a button that starts something. */
export const tapFeedback = playClickTick
