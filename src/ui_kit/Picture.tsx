import { type ComponentProps, useState } from 'react'

/** A parcel's outline in a wide margin: it fills the box that the picture would have had. */
const GONE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="-18 -18 60 60" fill="none" stroke="#888" stroke-opacity=".7" stroke-width="1.5" stroke-linejoin="round"><path d="M12 3l8 4.5v9L12 21l-8-4.5v-9zM4 7.5l8 4.5 8-4.5M12 12v9"/></svg>',
)}`

/** A picture that its caller's styles lay out; where it can't be loaded, a quiet drawing has its place. */
export function Picture({ src, ...rest }: ComponentProps<'img'>) {
  const [gone, setGone] = useState<string>()
  return <img alt="" loading="lazy" {...rest} src={src === gone ? GONE : src} onError={() => setGone(src)} />
}
