import { cidOf } from './content';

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

const lighthouse = page('Lighthouse', 'No server keeps this page: its name leads to its contents.');
const tide = page('Tide', 'This name leads to contents that may change.');
const buoy = page('Buoy', 'This page floats in a swarm.');

/** What names of the local Ethereum lead to. `id` is as the name's record has it. */
export const namedPages = {
  'lighthouse.eth': { codec: 'ipfs', id: cidOf(lighthouse), content: lighthouse },
  'tide.eth': { codec: 'ipns', id: 'k51qzi5uqu5dipklqpo2uq7advlajxx5wxob8mwyqbxb5zu4htblc4bjipy834', content: tide },
  'buoy.eth': { codec: 'swarm', id: 'b0'.repeat(32), content: buoy },
} as const;
