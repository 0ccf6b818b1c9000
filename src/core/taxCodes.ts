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
