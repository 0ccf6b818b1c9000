import { ArrowRight } from 'lucide-react'
import { BrandMark } from '@/ui_kit/BrandMark'
import { SIGNIN_URL, SIGNUP_URL } from './content/links'
import { PreviewSummary } from './frame/PreviewSummary'
import { HERO_SIGNUP_LABEL, HeroPromise } from './hero/HeroPromise'
import './frame/firstScreen.css'
import './LandingPreview.css'

/** The landing's menu, whose sections are here in brief. */
const MENU = { Можливості: '#modules', 'Для кого': '/dlya-kogo', Інтеграції: '/integrations', Ресурси: '#faq' }

/** The landing's first screen as the build writes it into the start page. No pictures: signing in loads this page too. */
export default function LandingPreview() {
  // The buttons and the menu are plain links, so they work before any script has run; a click
  // handler would do nothing in markup written ahead. The dark class is fixed, as no theme is read
  // here. Menu links show in the order MENU declares them.
  return (
    <div className="site site-preview dark">
      <header className="site-header">
        <div className="site-bar">
          <a className="site-logo" href="/">
            <BrandMark size={20} />
          </a>
          <nav aria-label="Головне меню">
            {Object.entries(MENU).map(([label, href]) => (
              <a key={label} href={href}>
                {label}
              </a>
            ))}
          </nav>
          <a className="site-button" data-small data-quiet href={SIGNIN_URL}>
            Увійти
          </a>
        </div>
      </header>
      <div className="site-header-room" />
      <section className="hero">
        <div className="hero-backdrop" />
        <div className="hero-content">
          <HeroPromise />
          <div className="hero-notice">
            <noscript>
              <b>Щоб кабінет Kordyx працював повністю, увімкніть у браузері JavaScript.</b>
            </noscript>
          </div>
          <div className="hero-actions">
            <a className="site-button" href={SIGNUP_URL}>
              {HERO_SIGNUP_LABEL}
              <ArrowRight size={17} />
            </a>
            <a className="site-button hero-second" data-quiet href="/mozhlyvosti">
              Можливості Kordyx
            </a>
          </div>
        </div>
      </section>
      <PreviewSummary />
    </div>
  )
}
