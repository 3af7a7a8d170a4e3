/*
 * Builds a dapp's whole page as one HTML string, with its styles and drawings inline, and passes
 * it through withPageBridge. The markup is only a frame: the script given by the caller finds the
 * elements by their ids and fills them in. The constants below the function are read when it is
 * called, by which time the module has finished loading.
 */
import { withPageBridge } from '@nembra/page-bridge';

/**
 * The script and other.path become URLs in the page, so relative ones resolve against the page's
 * own origin. The worldUrl is the base to which the page's scripts append paths such as /chains/1.
 */
type Dapp = { name: string; slogan: string; script: string; other: { path: string; label: string }; worldUrl: string };

/** Renders the page of a small dapp. */
export function drawDapp({ name, slogan, script, other, worldUrl }: Dapp): string {
  // The ids and data-world are a contract with the page's scripts: elsewhere.ts reads data-world
  // and appends a button to the outcome. The title matters too, as that script gives it to the
  // wallet as the dapp's name. Connect starts disabled and the WalletConnect button hidden, so
  // both stay out of use until a script changes them. A module script runs after the document is
  // parsed, so it finds all elements in place.
  return withPageBridge(`<!doctype html>
<html lang="en" data-world="${worldUrl}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${name}</title>
<link rel="icon" href="/icon.svg">
<style>${STYLE}</style>
<header>
  <nav><b>${ANCHOR}${name}</b><button id="connect" disabled>Connect</button></nav>
  <h1>${slogan}</h1>
  ${SEA}
</header>
<main>
  <dl>
    <div><dt>Account</dt><dd id="account" class="mono">Looking for a wallet</dd></div>
    <div><dt>Network</dt><dd id="network">–</dd></div>
    <div><dt>Balance</dt><dd id="balance">–</dd></div>
  </dl>
  <button id="elsewhere" hidden>Connect a wallet elsewhere by WalletConnect</button>
  <div id="actions"></div>
  <p id="outcome" role="status"></p>
  <a href="${other.path}">${other.label}</a>
</main>
<script type="module" src="${script}"></script>
</html>`);
}

/**
 * Drawn with currentColor, it takes the text colour of the header around it.
 */
const ANCHOR = `<svg viewBox="0 0 24 24" width="24" fill="none" stroke="currentColor" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true"><circle cx="12" cy="5" r="2.4"/><path d="M12 7.4V21M8.5 11h7M4 14c.4 4 3.6 7 8 7s7.6-3 8-7M4 14l-1.5 2M4 14l2.2 1.3M20 14l1.5 2M20 14l-2.2 1.3"/></svg>`;

/**
 * Unlike the inline drawings, this is a document of its own and needs the xmlns attribute. The
 * anchor is scaled to 0.6 of 24, which is 14.4, and moved by 4.8 to leave equal margins on all
 * sides.
 */
export const ICON = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><rect width="24" height="24" rx="6" fill="#0f766e"/><g transform="translate(4.8 4.8) scale(.6)" fill="none" stroke="#f7f2e9" stroke-width="2.2" stroke-linecap="round"><circle cx="12" cy="5" r="2.4"/><path d="M12 7.4V21M8.5 11h7M4 14c.4 4 3.6 7 8 7s7.6-3 8-7"/></g></svg>`;

/**
 * Shapes are painted in order, so the nearer waves cover the hull. The drawing stretches to any
 * width, while its height of 142 equals the one in STYLE. The last wave has the page's background
 * colour, which makes the header run into the page in light and dark.
 */
const SEA = `<svg class="sea" viewBox="0 0 412 142" preserveAspectRatio="none" aria-hidden="true">
  <circle cx="322" cy="64" r="58" fill="#f2b966"/>
  <path d="M292 2v68h-40zM298 18l34 52h-34z" fill="#f7f2e9"/>
  <path d="M0 84c50 6 80-5 130-3s90 8 140 5 90-8 142-2v58H0z" fill="#176a62"/>
  <path d="M248 76h84l-12 18h-61z" fill="#0b302c"/>
  <path d="M0 99c40-12 80-6 130 0s90 2 140-2 100-4 142 0v45H0z" fill="#1d8275"/>
  <path d="M0 112c50-8 90 4 140 6s100-12 150-6 80 4 122-4v34H0z" fill="#4da999"/>
  <path d="M0 138c60 8 100-10 150-8s80 12 140 6 80-12 122-6v12H0z" fill="var(--sand)"/>
</svg>`;

/**
 * The outcome's badge depends on data-kind: "waiting" shows dots, "failed" an exclamation mark,
 * any other value a tick, and without the attribute there is no badge. The header keeps its fixed
 * colours in both colour schemes; the rest follows the variables. Line breaks in a slogan show
 * because of pre-line.
 */
const STYLE = `
  @font-face { font-family: Geist; src: url(/geist-400.ttf); font-weight: 400 }
  @font-face { font-family: Geist; src: url(/geist-500.ttf); font-weight: 500 600 }
  @font-face { font-family: 'Geist Mono'; src: url(/geist-mono-400.ttf) }
  * { box-sizing: border-box }
  html { scrollbar-width: none }
  :root { --sand: #f7f2e9; --ink: #0b302c; --quiet: #46625d; --line: #ddd8c8; --accent: #0f766e; --alarm: #b3261e }
  @media (prefers-color-scheme: dark) {
    :root { --sand: #0d1f1c; --ink: #f7f2e9; --quiet: #9db5af; --line: #2b423d; --accent: #4dc0ae; --alarm: #ff8a80 }
  }
  body { margin: 0; background: var(--sand); color: var(--ink); font: 16px/1.4 Geist, system-ui, sans-serif }
  header { background: #124f49; color: #f7f2e9; overflow: hidden }
  nav { display: flex; justify-content: space-between; align-items: center; padding: 16px 24px }
  nav b { display: flex; align-items: center; gap: 8px; font-size: 18px; font-weight: 500 }
  h1 { margin: 16px 24px 0; font-size: 28px; line-height: 34px; font-weight: 500; letter-spacing: -0.02em; white-space: pre-line }
  .sea { display: block; width: 100%; height: 142px; margin-top: -24px }
  button { min-height: 44px; padding: 0 16px; border: 1px solid var(--line); border-radius: 22px; background: none; color: inherit;
    font: 500 15px Geist, system-ui, sans-serif; cursor: pointer }
  button:active { background: #7f7f7f33 }
  button:disabled { opacity: .5; cursor: default }
  nav button { min-height: 40px; border-color: #4da999 }
  main { max-width: 480px; margin: auto; padding: 8px 24px 40px }
  dl { margin: 0 }
  dl div { display: flex; justify-content: space-between; gap: 16px; padding: 10px 0; border-bottom: 1px solid var(--line) }
  dt, #outcome span { color: var(--quiet) }
  dd { margin: 0; font-weight: 500; font-variant-numeric: tabular-nums }
  .mono, #outcome span { font-family: 'Geist Mono', monospace; font-weight: 400 }
  #actions { display: grid; grid-template-columns: 1fr 1fr; gap: 8px; margin: 24px 0 }
  #actions h2 { grid-column: 1 / -1; margin: 16px 0 0; font-size: 18px; font-weight: 500 }
  #elsewhere { width: 100%; margin-top: 24px }
  #outcome { display: grid; gap: 2px; min-height: 48px; margin: 0 0 24px; padding-left: 30px; position: relative; overflow-wrap: anywhere }
  #outcome strong { font-weight: 500 }
  #outcome[data-kind]::before { position: absolute; left: 0; top: 1px; width: 20px; height: 20px; border-radius: 50%; border: 1.5px solid var(--accent);
    color: var(--accent); font: 500 12px/17px system-ui; text-align: center; content: '✓' }
  #outcome[data-kind='waiting']::before { content: '…' }
  #outcome[data-kind='failed']::before { content: '!'; color: var(--alarm); border-color: var(--alarm) }
  main a { color: var(--accent) }
`;
