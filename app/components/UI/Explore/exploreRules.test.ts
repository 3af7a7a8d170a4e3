/*
 * Checks the pure rules behind Explore with tables of inputs and results: the label of the button
 * below search results, the target of a link, and how site addresses are normalised, described and
 * matched. Nothing is rendered, and the cases are independent of each other.
 */
import { expect, it } from 'vitest';
import { RouteNames } from '~/navigation/routes';
import { createTrendingDeeplinkIntent } from './exploreLink';
import { getViewMoreLabel } from './search/getViewMoreLabel';
import { describePage, matchesSiteQuery, normalizeUrlKey } from './sites/siteTexts';

const { TRENDING_FEED, TRENDING_VIEW, WALLET } = RouteNames;

// A blank query counts as no search and gives "View all". With a query, a known total decides: 10
// in total minus 2 present leaves "View 8 more", and 3 of 3 leaves no button.
it.each([
  ['tokens', 1, ' ', undefined, 'View all'],
  ['perps', 5, 'btc', undefined, 'View 2 more'],
  ['perps', 3, 'btc', undefined, undefined],
  ['tokens', 5, 'btc', undefined, 'View all'],
  ['tokens', 2, 'btc', undefined, undefined],
  ['tokens', 2, 'btc', 10, 'View 8 more'],
  ['tokens', 3, 'btc', 3, undefined],
])('%s with %i results for "%s" of %s in total has the button "%s"', (feed, count, query, total, label) => {
  // The label can hold invisible Unicode direction isolates, which would make it differ from the
  // plain text.
  expect(getViewMoreLabel(feed, count, query, total)?.replace(/[\u2068\u2069]/g, '')).toBe(label);
});

// The `constructor` case guards against inherited object properties passing as tab names; the last
// case fixes that `screen` beats `tab`.
it.each([
  ['trending', { type: 'home-tab', routeName: TRENDING_VIEW }],
  [
    'trending?tab=Crypto',
    {
      type: 'home-tab',
      routeName: TRENDING_VIEW,
      params: { screen: TRENDING_FEED, params: { initialTab: 1, source: 'deeplink' } },
    },
  ],
  ['trending?tab=constructor', { type: 'home-tab', routeName: TRENDING_VIEW }],
  [
    'trending?tab=crypto&screen=stocks',
    { type: 'main-stack', routeName: WALLET.RWA_TOKENS_FULL_VIEW, backTab: TRENDING_VIEW },
  ],
])('the link %s opens the right screen', (actionPath, target) => {
  expect(createTrendingDeeplinkIntent({ actionPath })).toEqual({ target });
});

it('recognises a page however its URL is written, and finds it by any part of its name', () => {
  // The first, second and fourth spellings share one key: a missing scheme becomes https, and host
  // case, default port, closing slash, query and fragment don't count. Plain http stays a
  // different page.
  const keys = ['a.example/x/?q=1#top', 'https://A.example/x', 'http://a.example/x', 'https://a.example:443/x/'];
  expect(keys.map(normalizeUrlKey)).toEqual([
    'https://a.example/x',
    'https://a.example/x',
    'http://a.example/x',
    'https://a.example/x',
  ]);
  expect(normalizeUrlKey('no page at all')).toBe('no page at all');
  const site = describePage({ name: ' ', url: ' www.a.example/x/?q=1 ' });
  expect(site).toEqual({ name: 'a.example', url: 'https://www.a.example/x/?q=1', displayUrl: 'a.example/x' });
  // Words match in any order and case, but one word that isn't found rejects the site.
  expect(matchesSiteQuery(site, 'X a.EX')).toBe(true);
  expect(matchesSiteQuery(site, 'a.ex y')).toBe(false);
});
