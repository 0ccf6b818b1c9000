const ALONE = /^\s*(?:№\s*)?(\d{1,5})\s*$/
const AFTER_WORD =
  /(?:№|#|(?:від(?:д[а-яії]*)?|отд(?:ел[а-я]*)?|п[оа][шч]т[оа]мат|пункт|нп|по[шч]та)[\s.:№#-]*(?:номер)?)\s*(\d{1,5})(?!\d)/i
const BEFORE_WORD =
  /(?:^|[\s,;])(\d{1,5})(?:-?[а-яії]{1,2})?[^\S\n]+(?:від(?:д[а-яії]*)?|отд(?:ел[а-я]*)?|п[оа][шч]т[оа]мат|нп)(?![а-яіїєґ])/i

/**
 * The number of a Nova Poshta branch as people write it: «23», «відд. №23», «НП 23», «23 відділення», «отделение 23». That of a house is
 * none: «Перемоги 23».
 */
export const branchNumberIn = (typed: string): number | null => {
  // A Russian keyboard has no "і", and many take the Latin one.
  const text = typed.replace(/i/gi, 'і')
  const [, number] = ALONE.exec(text) ?? AFTER_WORD.exec(text) ?? BEFORE_WORD.exec(text) ?? []
  return number ? Number(number) : null
}
