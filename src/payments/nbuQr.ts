/** Where the National Bank's payment QR links begin. */
export const NBU_QR_BASE = 'https://bank.gov.ua/qr/'

interface NbuTransfer {
  receiverName?: string
  receiverIban?: string
  receiverCode?: string
  /** Hryvnias with a point; none when the payer types the sum in the bank's app. */
  amount?: string
  destination?: string
}

/** A link that makes a banking app open this transfer. Banks read its 17 lines by their position. */
export function buildNbuQrLink({ receiverName, receiverIban, receiverCode, amount, destination }: NbuTransfer): string {
  const heading = ['BCD', '003', '1', 'XCT', '']
  const transfer = [receiverName, receiverIban, amount && `UAH${amount}`, receiverCode, 'SUPP/SUPP', '', destination]
  const reserved = ['', '', '', '', '']
  return NBU_QR_BASE + base64Url([...heading, ...transfer.map(oneLine), ...reserved].join('\n'))
}

/** A line break inside a value would put its rest in the place of the account. */
const oneLine = (text = '') => text.replace(/[\r\n]+/g, ' ')

function base64Url(text: string): string {
  const bytes = String.fromCharCode(...new TextEncoder().encode(text))
  return btoa(bytes).replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')
}
