/** Whether Nova Poshta takes the number: with or without the country's code, whatever stands between the digits. */
export const isPhoneValid = (phone: string): boolean => /^(380\d{9}|0\d{9}|\d{9})$/.test(phone.replace(/\D/g, ''))
