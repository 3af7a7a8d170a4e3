import { expect, it } from 'vitest';
import { buildSettings } from '~/platform/build-settings';
import { hasRealAvatar } from './hasRealAvatar';

it.each([
  { url: undefined, isReal: false },
  { url: '', isReal: false },
  { url: `${buildSettings.socialUrl}/images/default-avatar.png`, isReal: false },
  { url: 'https://pictures.test/marlow.png', isReal: true },
])("$url is a trader's own image: $isReal", ({ url, isReal }) => {
  expect(hasRealAvatar(url)).toBe(isReal);
});
