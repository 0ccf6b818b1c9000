import { Button, ButtonLink } from '@/ui_kit/Button'
import { QrCode } from '@/ui_kit/QrCode'
import { bankLinkOf, type PaymentLinkKind, shownAmount, type Transfer } from '../paymentLink'
import { CopyRow } from './CopyRow'

export interface MadeLink {
  url: string
  kind: PaymentLinkKind
  transfer: Transfer
}

export function CreatedLink({ link: { url, kind, transfer }, onAnother }: { link: MadeLink; onAnother: () => void }) {
  // Where something is left to type, or the picture may be printed, it has to lead to the page.
  const isForBank = kind === 'payment' && transfer.amount && transfer.purpose
  return (
    <div className="pay-card">
      <header className="pay-centered">
        <p className="pay-quiet">{kind === 'payment' ? 'Разовий рахунок' : 'Постійне посилання ФОПа'}</p>
        {transfer.amount ? <p className="pay-sum">{shownAmount(transfer.amount)}</p> : <p>суму впише платник</p>}
      </header>
      <div className="pay-centered">
        <QrCode text={isForBank ? bankLinkOf(transfer) : url} label="QR для оплати" size={184} />
        <p className="pay-quiet">
          {isForBank
            ? 'Скан камерою банку — реквізити й сума підставляться'
            : 'QR відкриває сторінку оплати — можна надрукувати на касі чи у шоурумі'}
        </p>
      </div>
      <CopyRow label="Посилання (надішліть у чат)" value={url} />
      <div className="iban-next">
        <ButtonLink size="lg" href={url} target="_blank" rel="noreferrer">
          Як побачить платник
        </ButtonLink>
        <Button size="lg" onClick={onAnother}>
          Ще одне посилання
        </Button>
      </div>
    </div>
  )
}
