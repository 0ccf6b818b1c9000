/**
 * For a press that brings something else under the mouse, to which the second half of a double click would go. Whoever
 * clicks on after that means it.
 */
export const atFirstClick =
  <E extends { detail: number }>(act?: (event: E) => unknown) =>
  (event: E) => {
    if (event.detail !== 2) act?.(event)
  }
