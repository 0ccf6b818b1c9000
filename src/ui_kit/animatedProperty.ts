/**
 * Lets a custom property move. Not by `@property`: with that in any style sheet, each bundle that brings another sheet
 * makes the browser style and lay out the whole page anew.
 */
export function animatedProperty(name: `--${string}`, syntax: '<number>' | '<length>', initialValue: string) {
  try {
    CSS.registerProperty?.({ name, syntax, inherits: false, initialValue })
  } catch {
    // Registered already: a development page replaces modules while it runs.
  }
}
