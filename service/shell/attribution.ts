export interface Attribution {
  utm_source?: string
  utm_campaign?: string
  utm_content?: string
}

/** Where a visitor came from, as the start page left it in a cookie. */
export function attributionOf(cookies = ''): Attribution {
  const [, packed] = /(?:^|; )kx_attr=([^;]*)/.exec(cookies) ?? []
  if (!packed) return {}
  try {
    const fields = new URLSearchParams(decodeURIComponent(packed))
    const named = { utm_source: fields.get('s'), utm_campaign: fields.get('c'), utm_content: fields.get('n') }
    return Object.fromEntries(Object.entries(named).filter(([, value]) => value))
  } catch {
    return {}
  }
}
