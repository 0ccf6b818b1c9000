const STEPS = [
  { side: 2560, quality: 0.85 },
  { side: 2048, quality: 0.8 },
  { side: 1280, quality: 0.75 },
]

function encode(picture: HTMLImageElement, { side, quality }: (typeof STEPS)[number]): Promise<Blob | null> {
  const scale = Math.min(1, side / Math.max(picture.naturalWidth, picture.naturalHeight))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.naturalWidth * scale)
  canvas.height = Math.round(picture.naturalHeight * scale)
  const pen = canvas.getContext('2d')
  if (!pen) return Promise.resolve(null)
  // JPEG knows no transparency, and would make it black.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return new Promise((done) => canvas.toBlob(done, 'image/jpeg', quality))
}

/**
 * The best JPEG of at most `limit` bytes and `longest` pixels; none where the browser can't read the picture, or even the
 * smallest is too big. It stands upright, and no longer tells where it was taken.
 */
export async function recompressToJpeg(file: File, limit: number, longest = 2560): Promise<File | null> {
  const picture = new Image()
  picture.src = URL.createObjectURL(file)
  try {
    await picture.decode()
    for (const step of STEPS.filter(({ side }) => side <= longest)) {
      const bytes = await encode(picture, step)
      if (bytes && bytes.size <= limit)
        return new File([bytes], `${file.name.replace(/\.[^.]*$/, '') || 'photo'}.jpg`, { type: 'image/jpeg' })
    }
    return null
  } catch {
    return null
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}
