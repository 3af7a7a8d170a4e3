import { expect, it, vi } from 'vitest';
import { createUIQueryClient } from './createUIQueryClient';

type Page = { nextCursor?: string };

it('requests each page of a key from a data service', async () => {
  const call = vi.fn((_action, _topic, cursor): Page => ({ nextCursor: cursor ? undefined : 'second' }));
  await createUIQueryClient(['NewsService'], { call }).fetchInfiniteQuery({
    queryKey: ['NewsService:getFeed', 'markets'],
    initialPageParam: undefined as string | undefined,
    getNextPageParam: (page: Page) => page.nextCursor,
    pages: 5,
  });
  expect(call.mock.calls).toEqual([
    ['NewsService:getFeed', 'markets'],
    ['NewsService:getFeed', 'markets', 'second'],
  ]);
});

it('calls no other action', async () => {
  const call = vi.fn();
  const query = createUIQueryClient(['NewsService'], { call }).fetchQuery({ queryKey: ['KeyringController:getState'] });
  await expect(query).rejects.toThrow('No data service answers');
  expect(call).not.toHaveBeenCalled();
});
