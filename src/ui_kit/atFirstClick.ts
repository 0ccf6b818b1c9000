/** For a press that brings something else under the mouse: a double click would press that too. */
export const atFirstClick =
  (act: () => unknown) =>
  ({ detail }: { detail: number }) => {
    if (detail < 2) act()
  }
