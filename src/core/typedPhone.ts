/**
 * For a phone field that begins with "+380": people paste whole numbers behind that, and type them with their zero. Then
 * the number's own beginning counts.
 */
export const typedPhone = (text: string): string =>
  text
    .replace(/^\+380.*\+/, '+')
    .replace(/^\+380(?=\D*380(\D*\d){9}\D*$)/, '+')
    .replace(/^\+380\D*0+/, '+380')
