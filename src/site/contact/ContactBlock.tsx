/*
 * Draws the contact section: ways to write directly on one side, the request form on the other.
 * The channels are data built once when the module loads, and the section only maps them to links.
 * ContactForm looks after its own state and sending.
 */
import { ArrowRight, Mail, Send } from 'lucide-react'
import { HAS_SUPPORT_BOT, SUPPORT_BOT_CHAT, SUPPORT_BOT_HANDLE, SUPPORT_EMAIL } from '@/core/ownPages'
import { NEW_TAB } from '../content/links'
import { Mascot, SectionHead } from '../frame/primitives'
import { ContactForm } from './ContactForm'
import './contact.css'

/**
 * Without a support bot the spread adds nothing and mail is the only channel. Only the Telegram
 * link gets the NEW_TAB attributes; a mailto link opens no page. Titles serve as React keys, so
 * they must differ.
 */
const CHANNELS = [
  ...(HAS_SUPPORT_BOT
    ? [{ icon: Send, title: 'Telegram', shown: SUPPORT_BOT_HANDLE, link: { href: SUPPORT_BOT_CHAT, ...NEW_TAB } }]
    : []),
  { icon: Mail, title: 'Пошта', shown: SUPPORT_EMAIL, link: { href: `mailto:${SUPPORT_EMAIL}` } },
]

/**
 * The id is what a "#contact" address scrolls to, so renaming it breaks such links.
 */
export function ContactBlock() {
  return (
    <section id="contact" className="site-section contact">
      <div className="site-stack">
        <SectionHead
          compact
          align="left"
          label="Контакти"
          title={
            <>
              Напишіть нам — <span className="kx-grad">відповідають люди</span>
            </>
          }
          lead="Питайте про підключення Prom чи Розетки або про перехід з іншої CRM там, де вам зручно. Не виходить самотужки — налаштуємо разом."
        />
        <div className="contact-channels">
          {CHANNELS.map(({ icon: Icon, title, shown, link }) => (
            <a key={title} {...link}>
              <Icon size={18} />
              <b>{title}</b>
              <span>{shown}</span>
              <ArrowRight size={15} />
            </a>
          ))}
        </div>
        <div className="contact-mascot">
          <Mascot frame="happy" size={64} />
          <p className="site-text">А в самому Kordyx на питання відповідаю я, Блимаш, — цілодобово.</p>
        </div>
      </div>
      <ContactForm />
    </section>
  )
}
