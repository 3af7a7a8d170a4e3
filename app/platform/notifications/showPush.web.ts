import { simulatedPhone } from '~/platform/simulated-phone';

const MOST_PUSHES = 20;
const BANNER_MS = 6000;

/** Adds a push to the simulated phone's tray, and shows it above the page for a moment, where it can be pressed. */
export function showPush(data: Record<string, string>): void {
  const { title = '', message = '' } = data;
  // A push without text only wakes the app.
  if (!title && !message) return;
  const push = { id: crypto.randomUUID(), title, message, data };
  simulatedPhone.set({ shownPushes: [push, ...simulatedPhone.settings.shownPushes].slice(0, MOST_PUSHES) });
  if (!globalThis.document) return;

  const banner = document.createElement('button');
  banner.dataset.testid = 'phone-push';
  banner.style.cssText =
    'position:fixed;z-index:99999;top:8px;left:8px;right:8px;padding:12px 16px;border:0;border-radius:20px;' +
    'text-align:left;font:14px/20px system-ui;color:#111;background:#f4f4f6;box-shadow:0 4px 24px #0006;cursor:pointer';
  const heading = document.createElement('strong');
  heading.textContent = title;
  const text = document.createElement('div');
  text.textContent = message;
  banner.append(heading, text);
  const close = () => {
    stopListening();
    banner.remove();
  };
  // The banner also goes when the push is pressed in the tray, or the phone is reset.
  const stopListening = simulatedPhone.onChange(() => {
    if (!simulatedPhone.settings.shownPushes.some(({ id }) => id === push.id)) close();
  });
  banner.onclick = () => simulatedPhone.pressPush(push.id);
  document.body.append(banner);
  setTimeout(close, BANNER_MS);
}
