/*
 * Shows a full-page gallery of generated slide images with a title, a sign-in link and usage hints
 * over it. The slides are turned into image sources here, and WebGLGallery does the rest.
 */
import { useState } from 'react'
import { SIGNIN_URL } from './content/links'
import { buildSlideImage } from './experiment/slideImage'
import { GALLERY_SLIDES } from './experiment/slides'
import { WebGLGallery } from './experiment/WebGLGallery'
import './experiment/experiment.css'

export default function ExperimentPage() {
  // The initializer runs at mount only, so the images are not built again on a later render and
  // the gallery keeps getting the same array.
  const [images] = useState(() =>
    GALLERY_SLIDES.map((slide, index) => ({ src: buildSlideImage(slide, index), alt: slide.title })),
  )
  return (
    <main className="experiment">
      <WebGLGallery className="experiment-gallery" images={images} visibleCount={10} />
      <header>
        <h1>kordyx</h1>
        <p>Українська CRM для Prom і Rozetka з AI</p>
      </header>
      <a href={SIGNIN_URL}>Спробувати →</a>
      <footer lang="en">
        <p>Use mouse wheel, arrow keys, or touch to navigate</p>
        <p>Auto-play resumes after 3 seconds of inactivity</p>
      </footer>
    </main>
  )
}
