import { expect, it } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useSmartImageFallback } from './useSmartImageFallback';

const walk = (uris: string[]) =>
  renderHook((list = uris) => useSmartImageFallback(list.map((uri) => ({ uri }))), { initialProps: uris });

it('tries one URL after the other, starts again in a recycled row, and skips URLs that failed elsewhere', async () => {
  const first = await walk(['a', 'b', 'c']);
  await first.act(() => first.result.current.onError());
  await first.act(() => first.result.current.onError());
  expect(first.result.current.source).toEqual({ uri: 'c' });

  await first.rerender(['x', 'y', 'z']);
  expect(first.result.current.source).toEqual({ uri: 'x' });

  expect((await walk(['a', 'd'])).result.current.source).toEqual({ uri: 'd' });
  expect((await walk(['a', 'b'])).result.current.source).toEqual({ uri: 'b' });
});
