/*
 * Draws image planes that travel in depth past the camera and wrap around. The textures load
 * through useLoader, which suspends the component, so a Suspense boundary has to stand above it.
 * Every plane keeps its slot, material and mesh for life; the frame callback moves the slots by
 * the velocity from useDrive and copies the results into the other two.
 */
import { useFrame, useLoader, useThree } from '@react-three/fiber'
import { type RefObject, useState } from 'react'
import { type Mesh, TextureLoader } from 'three'
import { type BlurSettings, blurAt, type FadeSettings, firstSlots, GALLERY_DEPTH, moveSlot, opacityAt } from './motion'
import { createPlaneMaterial, type PlaneMaterial } from './planeMaterial'
import { useDrive } from './useDrive'

function GalleryPlane({ mesh, material }: { mesh: RefObject<Mesh | null>; material: PlaneMaterial }) {
  // Makes a handler that writes the uniform directly, so hovering causes no React render.
  const hover = (value: number) => () => {
    material.uniforms.isHovered.value = value
  }
  return (
    <mesh ref={mesh} material={material} onPointerEnter={hover(1)} onPointerLeave={hover(0)}>
      <planeGeometry args={[1, 1, 32, 32]} />
    </mesh>
  )
}

interface Props {
  images: readonly { src: string }[]
  speed?: number
  visibleCount: number
  fadeSettings: FadeSettings
  blurSettings: BlurSettings
}
/** Frames write straight into the meshes and materials: React draws the scene once. */
export function GalleryScene({ images, speed = 1, visibleCount, fadeSettings, blurSettings }: Props) {
  const addresses = images.map(({ src }) => src)
  const textures = useLoader(TextureLoader, addresses)
  const canvas = useThree(({ gl }) => gl.domElement)
  const drive = useDrive(canvas, speed)
  // Built once per mount, because frames mutate the slots and a rebuild would throw the motion
  // back to its start. The refs are plain objects, since hooks cannot be called in a loop.
  const [planes] = useState(() =>
    firstSlots(visibleCount, images.length).map((slot) => ({
      slot,
      material: createPlaneMaterial(),
      mesh: { current: null as Mesh | null },
    })),
  )

  useFrame(({ clock }, seconds) => {
    for (const { slot, material, mesh } of planes) {
      // At velocity 0.5, a frame of 0.02 s moves the slot by 0.1 of the 50 units of depth.
      moveSlot(slot, drive.velocity * seconds * 10, visibleCount, textures.length)
      const texture = textures[slot.picture]
      // Without images the picture index is NaN and finds no texture; the ref is null until the
      // mesh is mounted.
      if (!texture || !mesh.current) continue
      const { uniforms } = material
      uniforms.map.value = texture
      uniforms.time.value = clock.elapsedTime
      uniforms.scrollForce.value = drive.velocity
      uniforms.opacity.value = opacityAt(slot.z, fadeSettings)
      uniforms.blurAmount.value = blurAt(slot.z, blurSettings)
      const ratio = texture.image.width / texture.image.height
      // The shorter side stays 2 units long: 1280 by 800 has ratio 1.6 and becomes 3.2 by 2, while
      // ratio 0.5 becomes 2 by 4.
      mesh.current.scale.set(2 * Math.max(1, ratio), 2 / Math.min(1, ratio), 1)
      // Slot depths from 0 to 50 become -25 to 25, which puts the middle of the range at the
      // origin.
      mesh.current.position.set(slot.x, slot.y, slot.z - GALLERY_DEPTH / 2)
      // A faded plane right before the camera would still cost 25 samples for every pixel of the screen.
      mesh.current.visible = uniforms.opacity.value > 0
    }
    // Autoplay adds 0.3 a second while every frame takes off 5%, so at 60 frames a second the
    // velocity settles near 0.095.
    if (drive.isAutoplay) drive.velocity += 0.3 * seconds
    drive.velocity *= 0.95
  })

  return planes.map(({ slot, material, mesh }) => <GalleryPlane key={slot.number} mesh={mesh} material={material} />)
}
