/*
 * Shows the gallery canvas, or a text notice where WebGL 2 is not available. The camera stands at
 * the origin, in the midst of the planes, and Suspense leaves the canvas empty until the textures
 * have loaded.
 */
import { Canvas } from '@react-three/fiber'
import { Suspense, useState } from 'react'
import { GalleryScene } from './GalleryScene'
import { BLUR, type BlurSettings, FADE, type FadeSettings } from './motion'

/** The engine draws with WebGL 2 only: a browser that has just the first version gets the notice too. */
function canDrawInSpace() {
  try {
    return Boolean(document.createElement('canvas').getContext('webgl2'))
  } catch {
    // An unsupported context normally comes back as null; a browser that throws instead counts as
    // unsupported too.
    return false
  }
}

interface Props {
  images: readonly { src: string; alt: string }[]
  className?: string
  visibleCount?: number
  fadeSettings?: FadeSettings
  blurSettings?: BlurSettings
}
export function WebGLGallery({
  images,
  className,
  visibleCount = 12,
  fadeSettings = FADE,
  blurSettings = BLUR,
}: Props) {
  // Passed as an initializer, not called, so the probe canvas is created on mount and not on each
  // render.
  const [isSupported] = useState(canDrawInSpace)
  if (!isSupported) return <div className={className}>WebGL не підтримується вашим браузером.</div>
  // A canvas offers no text to screen readers, so the joined alts name it as one image.
  return (
    <div className={className} role="img" aria-label={images.map(({ alt }) => alt).join(', ')}>
      <Canvas camera={{ position: [0, 0, 0], fov: 55 }} gl={{ antialias: true, alpha: true }}>
        <Suspense>
          <GalleryScene {...{ images, visibleCount, fadeSettings, blurSettings }} />
        </Suspense>
      </Canvas>
    </div>
  )
}
