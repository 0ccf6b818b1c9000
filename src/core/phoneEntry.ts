/**
 * For a field that begins with "+380": behind it many type or paste their number with the code, or with its 0. Whoever
 * comes there by Tab has all of it selected, and loses it with the first digit. Tables drop the 0 as well.
 */
export const withOneCode = (typed: string): string =>
  typed
    .replace(/^[1-9](([\s()-]*\d){8})?$/, '+380$&')
    .replace(/^\+380\s*(?:\+?38|8(?=(?:[\s()-]*\d){10}$))(\s*\(?)0/, '+380$1')
    .replace(/^(\+380\s*\(?)0/, '$1')
