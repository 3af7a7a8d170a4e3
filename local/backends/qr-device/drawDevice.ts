import { html, page } from '../../html';

/** The device's page for people: it captures the wallet's tab, and its answer is copied to the wallet as text. */
export const drawDevice = () =>
  page({
    title: 'Pocket Signer',
    content: html`
<p>A wallet in a browser has no camera: copy the text below into its scanner.</p>
<p>
  <button id="accounts">Show my accounts</button>
  <button id="look">Look at the wallet</button>
  <button id="sign" disabled>Approve and sign</button>
</p>
<p id="screen" role="status"></p>
<p><textarea id="codes" aria-label="The device's codes" readonly rows="8" style="width: 100%"></textarea></p>
<script>
  const at = (id) => document.getElementById(id);
  const ask = async (path, body) => {
    const answer = await fetch(path, { method: 'POST', body });
    return answer.ok ? answer.json() : { screen: 'That did not work' };
  };
  const show = ({ codes, screen, isReady }) => {
    at('screen').textContent = screen;
    at('sign').disabled = !isReady;
    if (codes) at('codes').value = codes.join(' ');
    return isReady;
  };
  at('accounts').onclick = async () => show(await ask('/accounts'));
  at('sign').onclick = async () => show(await ask('/sign'));
  at('look').onclick = async () => {
    const stream = await navigator.mediaDevices.getDisplayMedia({ video: true });
    const video = Object.assign(document.createElement('video'), { srcObject: stream, muted: true });
    await video.play();
    const canvas = document.createElement('canvas');
    let isReady = false;
    while (!isReady && stream.active) {
      const [width, height] = [(canvas.width = video.videoWidth), (canvas.height = video.videoHeight)];
      const picture = canvas.getContext('2d', { willReadFrequently: true });
      picture.drawImage(video, 0, 0);
      isReady = show(await ask('/look?width=' + width + '&height=' + height, picture.getImageData(0, 0, width, height).data));
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
    for (const track of stream.getTracks()) track.stop();
  };
</script>`,
  });
