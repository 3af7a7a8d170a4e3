/*
 * Builds the small websites that the local names lead to, each a folder with a start page and a
 * chart page made from one template. The record's type demands a page for each name in
 * `pageNames`, so a new name there fails to compile until it has one here.
 */
import type { Content } from '../../chain/ipfsContent';
import type { pageNames } from '../../chain/pageNames';

/**
 * Title and text go into the HTML as they are, so markup characters in them need escaping. The
 * link to the chart is relative and thus doesn't depend on the gateway's address or the page's id.
 */
const page = (title: string, text: string) => ({
  'index.html': `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>
  body { display: grid; place-content: center; gap: 8px; min-height: 100vh; margin: 0; padding: 24px; box-sizing: border-box;
    background: #0b302c; color: #f7f2e9; font: 17px/1.5 system-ui, sans-serif; text-align: center }
  h1 { margin: 0; font-size: 32px; font-weight: 500 }
  a { color: #f2b966 }
</style>
<h1>${title}</h1>
<p>${text}</p>
<a href="chart.html">The chart</a>`,
  'chart.html': `<!doctype html><meta charset="utf-8"><title>The chart</title><p>Here be whales.</p>`,
});

/**
 * The pages behind the ENS names of the local Ethereum. A changed text changes the page's id, which the chain's setup
 * names.
 */
export const namedPages: Record<keyof typeof pageNames, Content> = {
  'lighthouse.eth': page('Lighthouse', 'No server keeps this page: its name leads to its contents.'),
  'tide.eth': page('Tide', 'This name leads to contents that may change.'),
  'buoy.eth': page('Buoy', 'This page floats in a swarm.'),
};
