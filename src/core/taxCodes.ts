/** A firm's ЄДРПОУ: 8 digits, the last of which follows from the others. */
export function isValidEdrpou(code: string | null | undefined): boolean {
  if (!code || !/^\d{8}$/.test(code)) return false
  const digits = [...code].map(Number)
  const number = Number(code)
  const weights = number > 30_000_000 && number < 60_000_000 ? [7, 1, 2, 3, 4, 5, 6] : [1, 2, 3, 4, 5, 6, 7]
  const remainder = (more: number) =>
    weights.reduce((sum, weight, index) => sum + (digits[index] ?? 0) * (weight + more), 0) % 11
  const first = remainder(0)
  return (first === 10 ? remainder(2) : first) % 10 === digits[7]
}

/** A person's РНОКПП: 10 digits, the last of which follows from the others. */
export function isValidRnokpp(code: string | null | undefined): boolean {
  if (!code || !/^\d{10}$/.test(code)) return false
  const sum = [-1, 5, 7, 9, 4, 6, 10, 5, 7].reduce((all, weight, index) => all + Number(code[index]) * weight, 0)
  const remainder = ((sum % 11) + 11) % 11
  return remainder % 10 === Number(code[9])
}

export const isValidTaxCode = (code: string | null | undefined): boolean => isValidEdrpou(code) || isValidRnokpp(code)

/** As banks write it: no blanks, upper case. Chats have words around an account: "IBAN: UA21 3223…". */
export function plainIban(text: string): string {
  const plain = text.replace(/\s/g, '').toUpperCase()
  return /UA\d{27}(?!\d)/.exec(plain)?.[0] ?? plain
}

/** A Ukrainian IBAN, plainly written, whose check digits agree with the rest. */
export function isValidIban(iban: string | null | undefined): boolean {
  if (!iban || !/^UA\d{27}$/.test(iban)) return false
  // The first four characters go to the end, "UA" as the numbers of its letters.
  return BigInt(`${iban.slice(4)}3010${iban.slice(2, 4)}`) % 97n === 1n
}
