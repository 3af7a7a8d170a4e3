import { expect, it } from 'vitest';
import { buildSettings } from '~/platform/build-settings';
import { hasRealAvatar } from './hasRealAvatar';

it.each([
  { url: undefined, isReal: false },
  { url: '', isReal: false },
  { url: `${buildSettings.socialUrl}/images/default-avatar.png`, isReal: false },
  { url: 'https://pictures.test/marlow.png', isReal: true },
])('takes $url for a picture of a trader: $isReal', ({ url, isReal }) => {
  expect(hasRealAvatar(url)).toBe(isReal);
});
