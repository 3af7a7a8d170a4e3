/*
 * Checks that a channel that switches from a page to a text listens to the text's frame only,
 * although the old frame is still in place for a while.
 */
import { PAGE_BRIDGE_HELLO } from '@nembra/page-bridge';
import { expect, it, onTestFinished, vi } from 'vitest';
import { FrameChannel } from './FrameChannel';
import { NO_ORIGIN } from './types';

/**
 * Makes a new frame the channel's current one and returns a function that speaks as its page. It
 * greets with a port, then reports "shown", since the channel drops a text's messages until that
 * report has set the origin.
 */
function speakFromNewFrame(channel: FrameChannel) {
  const frame = document.body.appendChild(document.createElement('iframe'));
  onTestFinished(() => frame.remove());
  channel.frame = frame;
  return (data: string) => {
    const { port1, port2 } = new MessageChannel();
    const greeting = { data: PAGE_BRIDGE_HELLO, source: frame.contentWindow, origin: NO_ORIGIN, ports: [port2] };
    dispatchEvent(new MessageEvent('message', greeting));
    port1.postMessage({ kind: 'shown', url: 'about:srcdoc', title: '' });
    port1.postMessage({ kind: 'message', data });
  };
}

it('ignores messages from the previous page while its frame is being replaced by a text', async () => {
  const props = { source: { html: '<p>Chart</p>' }, onMessage: vi.fn() };
  const channel = new FrameChannel({ getProps: () => props, setHidden: () => undefined });
  onTestFinished(channel.listen());
  const sayAsPageBefore = speakFromNewFrame(channel);
  // Must come after the first frame is set: `open` remembers the current frame as the one whose
  // greetings to ignore.
  channel.open(props.source);
  sayAsPageBefore('forged');
  speakFromNewFrame(channel)('ready');
  // Ports deliver later, so poll. The exact list also proves that "forged", which was sent first,
  // never arrived.
  await expect.poll(() => props.onMessage.mock.calls).toEqual([[{ data: 'ready', origin: NO_ORIGIN }]]);
});
