/*
 * Lists the landing page's questions, with at most one open at a time.
 */
import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { LANDING_FAQ } from '../content/landing'
import { SectionHead } from '../frame/primitives'

export function FaqBlock() {
  // Holds the index of the open question: 0 opens the first at the start, -1 means none. Answers
  // are always rendered; the state shows only in `aria-expanded`.
  const [open, setOpen] = useState(0)
  return (
    <section id="faq" className="site-section" data-narrow>
      <SectionHead label="Питання й відповіді" title="Часті питання" />
      {LANDING_FAQ.map(({ q, a }, index) => (
        <div key={q} className="site-question">
          <button type="button" aria-expanded={open === index} onClick={() => setOpen(open === index ? -1 : index)}>
            {q}
            <ChevronDown size={18} />
          </button>
          <div className="faq-answer">
            <div>
              <p>{a}</p>
            </div>
          </div>
        </div>
      ))}
    </section>
  )
}
