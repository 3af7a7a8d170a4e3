/*
 * Shows that CheckPage holds back its iframe until the camera request settles, and then loads the
 * page even though the request failed.
 */
import { controlWorld } from 'local-world/control';
import { expect, it, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { camera } from '~/platform/camera';
import { worldUrl } from '~/test/worldUrl';
import { CheckPage } from './CheckPage';

it('opens the page once the phone has asked for the camera, whatever the answer', async () => {
  const url = await controlWorld(worldUrl).run('sites', 'publish', { site: 'check', html: 'Your documents' });
  let fail: (error: Error) => void = () => undefined;
  // Keeps the promise's reject in fail, so the test can look at the page while the request is
  // still open.
  vi.spyOn(camera, 'requestAccess').mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  const { container } = await render(<CheckPage url={url} onLeave={vi.fn()} onError={vi.fn()} />);
  expect(container.querySelector('iframe')).toBeNull();
  fail(new Error('The phone has no camera'));
  await expect.poll(() => container.querySelector('iframe')?.src).toBe(url);
});
