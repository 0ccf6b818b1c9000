/** Chromium and Firefox come without H.264 on some systems: for them each film lies beside itself in free codecs. */
const playsMp4 = () => document.createElement('video').canPlayType('video/mp4; codecs="avc1.64001f"') !== ''

export const playableFilm = (address: string) => (playsMp4() ? address : address.replace(/\.mp4$/, '.webm'))
