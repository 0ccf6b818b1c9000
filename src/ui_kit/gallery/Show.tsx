/*
 * Frames for the gallery's samples: a titled section holds rows, and each row prints a name beside
 * its samples.
 */
import type { ReactNode } from 'react'

export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="gallery-section">
      <h2>{title}</h2>
      {children}
    </section>
  )
}

/** A row of states of one thing. */
export function Show({ name, children, wide }: { name: string; children: ReactNode; wide?: boolean }) {
  // False becomes undefined, so React leaves the attribute out instead of writing "false", which a
  // bare [data-wide] selector would still match.
  return (
    <div className="gallery-show" data-wide={wide || undefined}>
      <code>{name}</code>
      <div>{children}</div>
    </div>
  )
}
