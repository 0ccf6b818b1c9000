import { Smartphone } from 'lucide-react'
import type { ReactNode } from 'react'
import {
  APP_STORE_PAGE,
  HAS_SUPPORT_BOT,
  IS_OPERATOR_NAMED,
  OPERATOR_DETAILS,
  SUPPORT_BOT_CHAT,
  SUPPORT_EMAIL,
} from '@/core/ownPages'
import { BrandMark } from '@/ui_kit/BrandMark'
import { SOCIAL_LINKS } from '@/ui_kit/SocialLinks'
import { COMPARISON_PAGES, comparisonLink, NEW_TAB, RESOURCE_LINKS, SIGNUP_URL, type SiteLink } from '../content/links'
import type { LegalKey } from '../legal/keys'
import './footer.css'

/**
 * Sections of the landing are written as "/#modules", not "#modules", because the footer also
 * stands on other pages, where a bare fragment would look for the section on the page at hand.
 */
const PRODUCT: SiteLink[] = [
  { label: 'Можливості', href: '/#modules' },
  { label: 'Інтеграції', href: '/integrations' },
  { label: 'Що нового', href: '/changelog' },
  { label: 'Питання й відповіді', href: '/#faq' },
  { label: 'Реєстрація', href: SIGNUP_URL },
  { label: 'Оплата за IBAN — безкоштовно', href: '/iban' },
]
/**
 * One comparison page is left out by its slug; the others become links after the general
 * resources. The labels of both groups share one column, so they must differ from each other.
 */
const RESOURCES = [...RESOURCE_LINKS, ...COMPARISON_PAGES.filter(({ slug }) => slug !== 'keycrm').map(comparisonLink)]
/**
 * Without a support bot an empty array is spread, so the list simply gets shorter and needs no
 * check when drawn. The social links bring an icon as well, which `Column` ignores.
 */
const SUPPORT: SiteLink[] = [
  { label: SUPPORT_EMAIL, href: `mailto:${SUPPORT_EMAIL}` },
  ...(HAS_SUPPORT_BOT ? [{ label: 'Telegram-бот', href: SUPPORT_BOT_CHAT }] : []),
  { label: 'Форма звʼязку', href: '/#contact' },
  ...SOCIAL_LINKS,
]

/**
 * `label` is the React key, so it must be unique within a column. `children` come after the links;
 * the legal column passes only children and relies on the empty default of `links`.
 */
function Column({ title, links = [], children }: { title: string; links?: SiteLink[]; children?: ReactNode }) {
  // For an address that does not begin with "http" the spread value is `false`, which adds no
  // props: "/iban" and a "mailto:" link stay in the same tab, while a full address gets `NEW_TAB`.
  return (
    <div className="footer-column">
      <h4>{title}</h4>
      {links.map(({ label, href }) => (
        <a key={label} href={href} {...(href.startsWith('http') && NEW_TAB)}>
          {label}
        </a>
      ))}
      {children}
    </div>
  )
}

/**
 * The strip turns about its own centre: x is 4 + 72 / 2 = 40 and y is 8 + 20 / 2 = 18. Change the
 * rectangle and the centre in `rotate` must follow. Both sides get the same drawing; only
 * `data-side` lets the styles tell them apart.
 */
const FooterTape = ({ side }: { side: 'left' | 'right' }) => (
  <svg className="footer-tape" data-side={side} width="80" height="36" viewBox="0 0 80 36" aria-hidden="true">
    <rect x="4" y="8" width="72" height="20" rx="2" transform="rotate(-30 40 18)" />
  </svg>
)

export function LandingFooter({ onOpenLegal }: { onOpenLegal: (key: LegalKey) => void }) {
  return (
    <footer className="site-section site-footer">
      <div className="footer-card">
        <FooterTape side="left" />
        <FooterTape side="right" />
        <div className="footer-brand">
          <BrandMark size={20} />
          <p className="site-text">CRM зі Блимашем для продавців Prom, Rozetka, Епіцентру й Kasta.</p>
          <div className="footer-elsewhere">
            <a className="footer-store" href={APP_STORE_PAGE} {...NEW_TAB}>
              <Smartphone size={20} />
              <span>
                Завантажити в <b>App Store</b>
              </span>
            </a>
            {SOCIAL_LINKS.map(({ label, href, icon }) => (
              <a key={label} className="site-close" href={href} title={label} aria-label={label} {...NEW_TAB}>
                {icon}
              </a>
            ))}
          </div>
        </div>
        <Column title="Продукт" links={PRODUCT} />
        <Column title="Ресурси" links={RESOURCES} />
        <Column title="Підтримка" links={SUPPORT} />
        <Column title="Юридика">
          <button type="button" onClick={() => onOpenLegal('offer')}>
            Договір оферти
          </button>
          <button type="button" onClick={() => onOpenLegal('privacy')}>
            Конфіденційність
          </button>
        </Column>
      </div>
      <p className="site-dim">
        © {new Date().getFullYear()} Kordyx{IS_OPERATOR_NAMED && ` · ${OPERATOR_DETAILS.name}`}
      </p>
    </footer>
  )
}
