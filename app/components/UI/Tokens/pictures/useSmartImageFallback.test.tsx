import { CONNECTIVITY_STATUSES } from '@nembra/connectivity-controller';
import { configureStore } from '@reduxjs/toolkit';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { beforeEach, expect, it } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useSmartImageFallback } from './useSmartImageFallback';

const { Online, Offline } = CONNECTIVITY_STATUSES;
const store = configureStore({
  reducer: (_state, { status = Online }: { type: string; status?: string }) => ({
    engine: { backgroundState: { ConnectivityController: { connectivityStatus: status } } },
  }),
});
const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
const setStatus = (status: string) => store.dispatch({ type: 'phone', status });

const walk = (uris: string[]) =>
  renderHook((list = uris) => useSmartImageFallback(list.map((uri) => ({ uri }))), { initialProps: uris, wrapper });

beforeEach(() => void setStatus(Online));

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

it('tries the URLs that failed offline once more when the phone is online again', async () => {
  setStatus(Offline);
  const image = await walk(['near', 'far']);
  const { attempt } = image.result.current;
  await image.act(() => image.result.current.onError());
  expect(image.result.current).toMatchObject({ source: { uri: 'far' }, attempt });

  await image.act(() => void setStatus(Online));
  expect(image.result.current.source).toEqual({ uri: 'near' });
  expect(image.result.current.attempt).not.toBe(attempt);
});
