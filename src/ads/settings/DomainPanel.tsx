/*
 * Shows where landings open now and which DNS record a shop's own domain will need, with a button
 * that copies the record's value. The field for a new domain and its check button are disabled, so
 * copying is the only action here.
 */
import { Check, Copy } from 'lucide-react'
import { SITE_HOST } from '@/core/ownPages'
import { Button } from '@/ui_kit/Button'
import { useCopied } from '@/ui_kit/useCopied'
import { Pill } from '../AdsControls'
import { Field, Figure, Panel } from '../hub/parts'

/**
 * A DNS record holds a host name without a port, so a trailing port is cut first: "site:8080"
 * gives "lp.site". The hint, the record table and the copy button share this value and can't drift
 * apart.
 */
const LANDING_HOST = `lp.${SITE_HOST.replace(/:\d+$/, '')}`

export function DomainPanel() {
  // isCopied turns the button's icon into a tick after a copy.
  const { isCopied, copy } = useCopied(1_500)
  return (
    <Panel label="[ 01 / ДОМЕН ]" title="Домен лендингів">
      <div className="ah-columns">
        <Figure label="Зараз">{SITE_HOST}/lp/… (попередній перегляд)</Figure>
        <Figure label="Статус">
          <Pill tone="lim">Власний домен — скоро</Pill>
        </Figure>
      </div>
      <p className="ah-hint">
        Підключення власного домену — скоро. Як це працюватиме: у реєстратора домену ви додасте один запис DNS —
        піддомен <b>shop</b> типу CNAME на <b>{LANDING_HOST}</b>. Ми перевіримо його і випустимо SSL-сертифікат, після
        чого лендинги відкриватимуться на вашому домені, напр. shop.example.com/termokukhol
      </p>
      <div className="ah-spread ah-dns">
        <Figure label="Тип">CNAME</Figure>
        <Figure label="Імʼя">shop</Figure>
        <Figure label="Значення">{LANDING_HOST}</Figure>
        <Button icon={isCopied ? Check : Copy} onClick={() => copy(LANDING_HOST)}>
          Копіювати
        </Button>
      </div>
      <div className="ah-new-domain">
        <Field label="Новий домен">
          <input className="ah-input" disabled placeholder="наприклад, shop.brand.example" />
        </Field>
        <Button size="lg" disabled title="Скоро">
          Перевірити DNS
        </Button>
      </div>
    </Panel>
  )
}
