/*
 * Puts the landing page together from its sections inside SiteFrame, which hands the current theme
 * down through a function child. The page itself holds two things: the legal key read from the
 * address, and whether the integrations dialog is open. It also takes over scrolling to the
 * section named in the hash, after a delay.
 */
import { useCallback, useEffect, useState } from 'react'
import { ContactBlock } from './contact/ContactBlock'
import type { NewsEntry } from './content/news'
import { goToSignUp } from './frame/menu'
import { SignupButton } from './frame/primitives'
import { SignupBand } from './frame/SignupBand'
import { SiteFrame } from './frame/SiteFrame'
import { LandingHero } from './hero/LandingHero'
import { legalKeyOf } from './legal/keys'
import { AiCardsSection } from './sections/AiCardsSection'
import { AssistantSection } from './sections/AssistantSection'
import { CallsSection } from './sections/CallsSection'
import { ComparisonBlock } from './sections/ComparisonBlock'
import { ModulesSection, SegmentsBlock, SpecialsSection } from './sections/cardSections'
import { FaqBlock } from './sections/FaqBlock'
import { IntegrationsDialog } from './sections/IntegrationsDialog'
import { IntegrationsStrip } from './sections/IntegrationsStrip'
import { OrderPathSection } from './sections/OrderPathSection'
import { PayToFopSection } from './sections/PayToFopSection'
import { Showcase } from './sections/Showcase'
import { StartStepsBlock } from './sections/StartStepsBlock'
import { StickySignupButton } from './sections/StickySignupButton'
import { TrustBlock } from './sections/TrustBlock'
import { WhatsNewBlock } from './sections/WhatsNewBlock'
import './sections/sections.css'

/** By then the fonts have come and the sections stand where they stay. */
const HASH_SCROLL_MS = 350

/**
 * The news entries are passed on untouched to WhatsNewBlock. The dialog is mounted only while it
 * is open, so closing it also drops whatever state it held.
 */
export default function LandingPage({ newsEntries }: { newsEntries?: readonly NewsEntry[] }) {
  // Read once, at the first render, which therefore needs the browser's location. A later change
  // of the address does not alter it.
  const [legal] = useState(() => legalKeyOf(location))
  const [areIntegrationsOpen, setIntegrationsOpen] = useState(false)
  // Keeps the same function across renders, so the dialog does not see a new onClose each time the
  // page renders.
  const closeIntegrations = useCallback(() => setIntegrationsOpen(false), [])
  // With "#contact" the id is "contact", the section drawn by ContactBlock. No scroll is planned
  // when the hash is empty or the address names a legal text. An id that matches no element is
  // passed over.
  useEffect(() => {
    const id = location.hash.slice(1)
    if (legal || !id) return
    const timer = setTimeout(() => document.getElementById(id)?.scrollIntoView({ behavior: 'instant' }), HASH_SCROLL_MS)
    // Leaving the page before the delay is over cancels the scroll, which could otherwise move the
    // page that came next.
    return () => clearTimeout(timer)
  }, [legal])

  return (
    <SiteFrame legal={legal}>
      {(theme) => (
        <>
          <LandingHero onSignup={goToSignUp} />
          <AssistantSection onSignup={goToSignUp} />
          <AiCardsSection />
          <Showcase theme={theme} />
          <IntegrationsStrip onOpenIntegrations={() => setIntegrationsOpen(true)} />
          <OrderPathSection />
          <PayToFopSection />
          <CallsSection />
          <StartStepsBlock onSignup={goToSignUp} />
          <WhatsNewBlock entries={newsEntries} />
          <ComparisonBlock />
          <ModulesSection />
          <SpecialsSection />
          <SegmentsBlock />
          <ContactBlock />
          <SignupBand lead="Підключіть перший магазин, і замовлення зʼявляться за кілька хвилин.">
            <SignupButton onSignup={goToSignUp}>Створити акаунт</SignupButton>
          </SignupBand>
          <TrustBlock />
          <FaqBlock />
          <StickySignupButton onSignup={goToSignUp} />
          {areIntegrationsOpen && <IntegrationsDialog theme={theme} onClose={closeIntegrations} />}
        </>
      )}
    </SiteFrame>
  )
}
