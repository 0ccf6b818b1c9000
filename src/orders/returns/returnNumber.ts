/** Nova Poshta's numbers have 14 digits, typed with or without spaces and dashes. */
export const isNpReturnNumber = (typed: string): boolean => /^\d{14}$/.test(typed.replace(/[\s-]/g, ''))
