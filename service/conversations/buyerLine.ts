import { BUYER_PATH } from './softphoneLines'

/** Makes the /outside page the buyer's telephone: it hums into each call that a softphone takes, and plays the seller. */
export const buyerLineHtml = (
  account: number,
) => `<p class="quiet" id="line">Лінія для дзвінків у браузер: зʼєднуємо…</p>
<audio id="seller" autoplay></audio>
<script type="module">
const say = (text) => (document.getElementById('line').textContent = 'Лінія для дзвінків у браузер: ' + text)
const socket = new WebSocket(location.origin.replace(/^http/, 'ws') + '${BUYER_PATH}?account=${account}')
const calls = new Map()

async function offer(leg) {
  const sound = new AudioContext()
  const hum = new OscillatorNode(sound, { frequency: 220 })
  const voice = sound.createMediaStreamDestination()
  hum.connect(new GainNode(sound, { gain: 0.08 })).connect(voice)
  hum.start()
  // A page may sound only after a press.
  addEventListener('pointerdown', () => sound.state === 'suspended' && sound.resume(), { once: true })

  const peer = new RTCPeerConnection()
  calls.set(leg, { peer, sound })
  peer.addTrack(voice.stream.getAudioTracks()[0], voice.stream)
  peer.ontrack = ({ streams }) => (document.getElementById('seller').srcObject = streams[0])
  peer.onicecandidate = ({ candidate }) => candidate || socket.send(JSON.stringify({ leg, sdp: peer.localDescription.sdp }))
  await peer.setLocalDescription()
  say('гудки…')
}
socket.onopen = () => say('вільна')
socket.onclose = () => say('обірвалась, оновіть сторінку')
socket.onmessage = ({ data }) => {
  const { type, leg, sdp } = JSON.parse(data)
  const call = calls.get(leg)
  if (type === 'offer') offer(leg)
  if (type === 'answer') call?.peer.setRemoteDescription({ type, sdp }).then(() => say('розмова'))
  if (type !== 'end') return
  call?.peer.close()
  call?.sound.close()
  calls.delete(leg)
  say(calls.size ? 'розмова' : 'вільна')
}
</script>`
