/**
 * Sets the sign beside the name in one line; the sign is 2 px larger than the text, 16 at the
 * default 14, and can also be used alone.
 */
export function BrandMark({ size = 14 }: { size?: number }) {
  return (
    <span className="kx-brand" style={{ fontSize: size }}>
      <BrandSign size={size + 2} />
      kordyx
    </span>
  )
}

/** The sign without the name. */
export const BrandSign = ({ size }: { size: number }) => (
  <svg width={size} height={size} viewBox="0 0 16 16" aria-hidden="true">
    <rect width="16" height="16" rx="4.4" fill="var(--text)" />
    <path d="M4.6 3.6h2.1v8.8H4.6z" fill="var(--bg)" />
    <path d="m8 8 3.1-4.2h2L10 8l3.1 4.2h-2z" fill="var(--bg)" />
  </svg>
)
