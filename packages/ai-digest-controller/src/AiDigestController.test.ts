import { TestRootMessenger } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import {
  AiDigestController,
  type AiDigestControllerActions,
  type AiDigestControllerEvents,
  AiDigestService,
  CACHE_DURATION_MS,
  MAX_CACHE_ENTRIES,
} from './index';

const ETHER = 'eip155:1/slip44:60';
const REPORT = { generatedAt: 1, headline: 'Up', summary: 'It rose.', trends: [], posts: [] };

afterEach(() => {
  vi.useRealTimers();
});

function setUp(answer: (path: string) => Response) {
  const root = new TestRootMessenger<AiDigestControllerActions, AiDigestControllerEvents>();
  const asked: string[] = [];
  const fetchFunction = async (url: string) => {
    asked.push(url.replace('https://digest.test', ''));
    return answer(url);
  };
  const controller = new AiDigestController({
    messenger: root.createChild('AiDigestController', {}),
    digestService: new AiDigestService({
      baseUrl: 'https://digest.test',
      fetchFunction,
      policyOptions: { maxRetries: 0 },
    }),
  });
  return { controller, asked };
}

it('shares one request for a report, asks again when it is old, and also caches "no report"', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { controller, asked } = setUp((url) =>
    url.includes('slip44') ? Response.json(REPORT) : new Response('', { status: 404 }),
  );
  const wanted = await Promise.all([controller.fetchMarketInsights(ETHER), controller.fetchMarketInsights(ETHER)]);
  expect(wanted).toEqual([REPORT, REPORT]);
  expect(await controller.fetchMarketInsights('eip155:1/erc20:0x1')).toBeUndefined();
  expect(await controller.fetchMarketInsights('eip155:1/erc20:0x1')).toBeUndefined();
  expect(asked).toHaveLength(2);

  vi.setSystemTime(Date.now() + CACHE_DURATION_MS + 1);
  await controller.fetchMarketInsights(ETHER);
  expect(asked).toHaveLength(3);
  for (let index = 0; index < MAX_CACHE_ENTRIES + 5; index++) await controller.fetchMarketInsights(`none:${index}`);
  expect(Object.keys(controller.state.marketInsights)).toHaveLength(MAX_CACHE_ENTRIES);
});

it('drops links that are not https, and invalid entries', async () => {
  const item = { id: 'a', title: 'News', description: 'Text', publishedAt: 5, relatedAssets: [{ symbol: 'ETH' }] };
  const sources = ['https://a.example', 'javascript:alert(1)', 'vornel://send', 'http://a.example'];
  const trends = [
    { ...item, sources: sources.map((url) => ({ name: 'A', url })) },
    { ...item, id: 'b', publishedAt: 9, relatedAssets: 'all' },
    { id: 'c' },
  ];
  const { controller } = setUp(() => Response.json({ trends }));
  const read = await controller.fetchTrends();
  expect(read.map(({ id }) => id)).toEqual(['b', 'a']);
  expect(read[1]?.sources).toEqual([{ name: 'A', url: 'https://a.example' }]);
});

it('fails when the service does, and caches no failure', async () => {
  const { controller } = setUp(() => new Response('', { status: 500 }));
  await expect(controller.fetchMarketInsights(ETHER)).rejects.toThrow('500');
  await expect(controller.fetchTrends()).rejects.toThrow('500');
  expect(controller.state).toEqual({ marketInsights: {}, trends: null });
});

it('ignores answers to requests from before its state was cleared', async () => {
  const { controller } = setUp(() => Response.json(REPORT));
  const asked = controller.fetchMarketInsights(ETHER);
  controller.clearState();
  expect(await asked).toEqual(REPORT);
  expect(controller.state.marketInsights).toEqual({});
  await controller.fetchMarketInsights(ETHER);
  expect(Object.keys(controller.state.marketInsights)).toEqual([ETHER]);
});
