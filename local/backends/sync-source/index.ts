/*
 * Runs a second wallet installation that a phone can be paired with through the local relay.
 * Opening the page or running `show` creates a new `SyncSource` and displays its link. Page,
 * commands and the stop hook share the one `source` variable, so they all act on the latest
 * source. The scenario only picks that source's mood; as an API, this backend answers `notFound`
 * in every scenario.
 */
import encodeQR from 'qr';
import * as v from 'valibot';
import { Html, html, page } from '../../html';
import { SyncSource, type SyncSourceMood } from '../../remote-dapps/SyncSource';
import { type Backend, command, notFound, type Surroundings } from '../backend';
import { endpoints } from '../route';

const MOODS: readonly SyncSourceMood[] = [
  'cancels',
  'expired',
  'malformed',
  'silent',
  'sends-twice',
  'sends-early',
  'keys-first',
];

/** Another installation of the wallet. Its page shows the code for adding a new phone. */
export function createSyncSource(world: Surroundings) {
  let source: SyncSource | undefined;
  // Replaces only the leading `http`, so `https` turns into `wss`.
  const relayUrl = `${world.worldUrl.replace(/^http/, 'ws')}/connect-relay/connection/websocket`;

  // Closes the former source first, so its link stops being served. The scenario is read here:
  // changing it later affects only the next code shown. `normal` is not among the moods, so the
  // source then gets none.
  async function show(): Promise<string> {
    await source?.close();
    const scenario = world.scenarioOf('sync-source');
    source = await SyncSource.create({ relayUrl, mood: MOODS.find((mood) => mood === scenario) });
    return source.link;
  }
  // Before any code has been shown there is no source, and every code counts as wrong.
  const typeCode = async (code: string) => (await source?.typeCode(code)) ?? false;
  // Reads the variable when the world stops, and so closes the source that is current then.
  world.onStop(() => source?.close());

  return {
    pages: endpoints({
      'GET /': async () => drawSource(await show()),
      'POST /code': async ({ body }) => ({ body: { isRight: await typeCode(String(body).trim()) } }),
    }),
    scenarios: {
      normal: () => notFound,
      ...(Object.fromEntries(MOODS.map((mood) => [mood, () => notFound])) as Record<
        Exclude<SyncSourceMood, 'normal'>,
        () => typeof notFound
      >),
    },
    commands: {
      /** Shows a new QR code and returns its text. */
      show: command({ input: v.object({}), run: show }),
      /** Enters the digits that the phone shows. */
      typeCode: command({ input: v.object({ code: v.string() }), run: ({ code }) => typeCode(code) }),
      cancel: command({ input: v.object({}), run: () => source?.cancel() }),
      leave: command({ input: v.object({}), run: () => source?.leave() }),
      /** The messages received from the phone. */
      readHeard: command({ input: v.object({}), run: () => source?.heard ?? [] }),
    },
    notes: () => ({ 'A wallet for a new phone': world.originOf('sync-source') }),
  } satisfies Backend;
}

/**
 * The form sends the digits as the bare request body, without a field name, which is why the route
 * reads the body as text.
 */
const drawSource = (link: string) =>
  page({
    title: 'Add a phone',
    content: html`
<p>Scan this with Vornel on the phone, or copy the text into its scanner.</p>
<div style="width: 280px; background: white">${new Html(encodeQR(link, 'svg'))}</div>
<p><textarea aria-label="The code's text" readonly rows="6" style="width: 100%">${link}</textarea></p>
<form id="form">
  <label>The code on the phone <input id="code" inputmode="numeric" autocomplete="off"></label>
  <button>Confirm</button>
</form>
<p id="answer" role="status"></p>
<script>
  const at = (id) => document.getElementById(id);
  at('form').onsubmit = async (event) => {
    event.preventDefault();
    const answer = await fetch('/code', { method: 'POST', body: at('code').value });
    at('answer').textContent = (await answer.json()).isRight ? 'The wallets are on their way.' : 'That is another code.';
  };
</script>`,
  });
