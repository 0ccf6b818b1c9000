import type { Page } from '@playwright/test'
import { readQr } from '../qr'

export const SELLER = {
  name: 'ФОП Ковальчук Олена Вікторівна',
  iban: 'UA213223130000026007233566001',
  code: '3184710381',
}

/** The 17 lines of a transfer to the demo seller. */
export const transferLines = (amount: string, purpose: string) => [
  ...['BCD', '003', '1', 'XCT', '', SELLER.name, SELLER.iban, `UAH${amount}`, SELLER.code, 'SUPP/SUPP', '', purpose],
  ...['', '', '', '', ''],
]

export const shownQr = (page: Page) => readQr(page.getByAltText('QR для оплати'))

export async function shownTransfer(page: Page): Promise<string[]> {
  const encoded = (await shownQr(page)).replace('https://bank.gov.ua/qr/', '')
  return Buffer.from(encoded, 'base64url').toString().split('\n')
}
