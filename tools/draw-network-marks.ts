import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { CHROMIUM_ARGS, ensureChromium } from './lib/chromium.ts';

/**
 * Draws the pictures of networks: `tsx tools/draw-network-marks.ts`. A network has a letter on its colour, a test
 * network the same letter in that colour on a pale ground, so that users can tell them apart.
 */
const marks: Record<string, { letter: string; color: string; isTest?: boolean }> = {
  'ethereum.png': { letter: 'E', color: '#4a5fc1' },
  'sepolia.png': { letter: 'E', color: '#4a5fc1', isTest: true },
  'tivra-mainnet-logo.png': { letter: 'T', color: '#16212b' },
  'tivra-testnet-logo.png': { letter: 'T', color: '#16212b', isTest: true },
  'base.png': { letter: 'B', color: '#1c4fe0' },
  'arbitrum.png': { letter: 'A', color: '#23688f' },
  'bnb.png': { letter: 'B', color: '#a87400' },
  'optimism.png': { letter: 'O', color: '#d32f3a' },
  'polygon.png': { letter: 'P', color: '#7140d6' },
  'sei.png': { letter: 'S', color: '#9a1c3c' },
  'monad.png': { letter: 'M', color: '#5c4bb8' },
  'monad-testnet.png': { letter: 'M', color: '#5c4bb8', isTest: true },
  'avalanche.png': { letter: 'A', color: '#c93636' },
  'megaeth.png': { letter: 'M', color: '#3d3a3a' },
  'megaeth-testnet.png': { letter: 'M', color: '#3d3a3a', isTest: true },
  'hyperevm.png': { letter: 'H', color: '#0d6b5c' },
  'gnosis.png': { letter: 'G', color: '#2f6b4f' },
  'celo.png': { letter: 'C', color: '#6a6a12' },
  'fantom.png': { letter: 'F', color: '#1a62c4' },
  'zksync.png': { letter: 'Z', color: '#3b4a8f' },
  'scroll.png': { letter: 'S', color: '#9b6a3c' },
  'mantle.png': { letter: 'M', color: '#2f5d5d' },
  'robinhood.png': { letter: 'R', color: '#3d7a1f' },
  'bitcoin-logo.png': { letter: 'B', color: '#c96f0a' },
  'bitcoin-testnet-logo.png': { letter: 'B', color: '#c96f0a', isTest: true },
  'bitcoin-signet-logo.png': { letter: 'B', color: '#8a3fa0', isTest: true },
  'solana-logo.png': { letter: 'S', color: '#6b3fd4' },
  'solana-devnet.jpg': { letter: 'S', color: '#6b3fd4', isTest: true },
  'tron.png': { letter: 'T', color: '#b8202c' },
  'xlm.png': { letter: 'X', color: '#2b3440' },
};

const SIDE = 96;
const imagesFolder = new URL('../app/images/', import.meta.url);
const fontFile = new URL('../node_modules/@expo-google-fonts/geist/600SemiBold/Geist_600SemiBold.ttf', import.meta.url);

const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
const page = await browser.newPage({ viewport: { width: SIDE, height: SIDE } });
for (const [fileName, { letter, color, isTest = false }] of Object.entries(marks)) {
  const [ground, ink] = isTest ? [`color-mix(in srgb, ${color} 16%, white)`, color] : [color, 'white'];
  await page.setContent(`<style>
    @font-face { font-family: Geist; src: url(data:font/ttf;base64,${readFileSync(fontFile).toString('base64')}); }
    body { margin: 0; height: ${SIDE}px; display: grid; place-items: center; background: ${ground}; color: ${ink};
      font: 600 54px/1 Geist; }
  </style>${letter}`);
  await page.evaluate(() => document.fonts.load('600 54px Geist'));
  const path = fileURLToPath(new URL(fileName, imagesFolder));
  await page.screenshot(fileName.endsWith('.jpg') ? { path, type: 'jpeg', quality: 90 } : { path });
}
await browser.close();
