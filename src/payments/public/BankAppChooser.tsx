import { ButtonLink } from '@/ui_kit/Button'
import { BANK_APPS, type Device, intentAddress } from './bankApps'

/** Leads into the buyer's own bank. `link` is missing while the sum is. */
export function BankAppChooser({ link, device }: { link: string | null; device: Device }) {
  if (!link) return <p className="pay-no-sum">Вкажіть суму — і оберіть свій банк</p>
  if (device === 'android')
    return (
      <section className="pay-banks">
        <h2>Оберіть свій банк</h2>
        <div>
          {BANK_APPS.map(({ name, id, color }) => (
            <ButtonLink key={id} size="lg" href={intentAddress(link, id)}>
              <i style={{ background: color }} aria-hidden="true">
                {name.charAt(0).toUpperCase()}
              </i>
              {name}
            </ButtonLink>
          ))}
        </div>
        <a href={link}>Мого банку немає — відкрити будь-який</a>
      </section>
    )
  return (
    <>
      <ButtonLink size="lg" kind="primary" className="pay-button" href={link}>
        Оплатити у своєму банку
      </ButtonLink>
      <p className="pay-quiet pay-centered">
        {device === 'ios'
          ? 'Відкриється банківський застосунок з уже заповненими реквізитами й сумою — лишиться підтвердити.'
          : 'На компʼютері — відскануйте QR нижче камерою банку.'}
      </p>
    </>
  )
}
