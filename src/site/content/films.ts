/**
 * Addresses of the promo clips, each paired with a poster that has the same base name.
 */
export const HERO_VIDEO_SRC = '/promo/blymash-hero-v5.mp4'
export const HERO_VIDEO_POSTER = '/promo/blymash-hero-v5.jpg'

export const tourVideoSources = (name: string) => ({
  src: `/promo/tour/${name}.mp4`,
  poster: `/promo/tour/${name}.jpg`,
})
