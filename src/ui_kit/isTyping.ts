/** A box that was ticked last has the focus, but takes no text. */
export const isTyping = () =>
  document.activeElement?.matches('textarea, select, input:not([type="checkbox"], [type="radio"])') === true
